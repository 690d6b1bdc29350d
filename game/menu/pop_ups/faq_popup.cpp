#include "game/menu/pop_ups/faq_popup.hpp"

#include "engine/runtime/text.hpp"
#include "engine/script/calls.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/views.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/core/widgets/web_page.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

Ref<FAQSystem>& FAQSystem::instance = initially();

SCENE_FIELDS(FAQSystem)
SCENE_FIELDS(FAQPopup, titleText, questionText, ansText, viewPortRectTransform, answersRectTransform, paper, tail,
             coach, &FAQPopup::DisplayInGameIssues, &FAQPopup::DisplayTechnicalIssues, &FAQPopup::DisplayAccountIssues,
             &FAQPopup::DisplayBattingTips, &FAQPopup::DisplayBowlingTips, &FAQPopup::DisplayFieldingTips,
             &FAQPopup::SetIssueHeading, &FAQPopup::BackToQuestions, &FAQPopup::MailTo, &FAQPopup::DestroyObj,
             &FAQPopup::back)
SCRIPT_CALLS(FAQSystem, &FAQSystem::OpenFAQPopup)

void FAQSystem::created() {
  instance = this;
  read_json(read_whole_file(shipped("data/settings/help.json")).value(), *this);
  for (auto* tips : {&battingTips, &bowlingTips, &fieldingTips}) {
    for (auto& tip : *tips) tip = "-<indent=2%>" + tip + "</indent>";
    tips->front().insert(0, "\n");
  }
}

void FAQSystem::OpenFAQPopup() {
  if (NavigationManager::open_at_once("FAQ")) AnalyticsManager::RecordEvent("FAQPopUpOpen");
}

// ---- the pop-up

constexpr int most_letters = 35;
std::string FAQPopup::LimitStringSize(const std::string& text, int size) {
  const auto letters = to_utf16(text);
  return int(letters.size()) <= size ? text : to_utf8(letters.substr(0, std::size_t(size))) + "...";
}

void FAQPopup::show(const std::string& question, const std::string& answer) {
  questionText->text = question;
  ansText->text = answer;
  spread_answer();
}
// Short answers get larger letters. The coach fills the room below the text.
void FAQPopup::spread_answer() {
  constexpr float largest = 58, smallest = 44, around_it = 250, below_it = 56, above = 70, gap = 90, behind_button = 85;
  const auto& text = ansText->text;  // may begin and end with empty lines
  const auto begins = text.find_first_not_of('\n'), after = text.size() - 1 - text.find_last_not_of('\n');
  const float room = answersRectTransform->size().y - above;
  float high = 0, line = 0, all = 0;
  for (ansText->size = largest;; ansText->size -= 2) {
    high = ansText->text_size().y + 2, line = ansText->size * ansText->line_height;
    all = high - line * float(begins + after) + around_it;
    if (all < room * (ansText->size > smallest ? 0.55f : 1)) break;
  }
  const auto words = ansText->node().get<Rect>();
  words->size({words->size().x, high});
  words->y(below_it - line * float(after));
  paper->size({paper->size().x, all});

  // The figure is visible from cap to belt. Its arms must not be wider than the button in front of it.
  constexpr float cap = 0.08f, belt = 0.64f, least = 800, most = 1750, wide = 7 / 11.f, head = 260;
  const float rest = room - all - gap + behind_button, tall = std::clamp(rest / (belt - cap), least, most);
  coach->node().activate(rest > head);
  tail->activate(rest > head);
  coach->size({coach->size().x, rest});
  const auto figure = coach->node().child(0)->get<Rect>();
  figure->size({tall * wide, tall});
  figure->y(tall * cap + std::min(0.f, tall * (belt - cap) - rest));
}
void FAQPopup::DisplayInGameIssues(int row) {
  const auto& faq = *FAQSystem::instance;
  show(LimitStringSize(faq.inGameIssueQuestions.at(std::size_t(row)), most_letters),
       faq.inGameIssueAnswers.at(std::size_t(row)));
}
void FAQPopup::DisplayTechnicalIssues(int row) {
  const auto& faq = *FAQSystem::instance;
  show(LimitStringSize(faq.technicalIssueQuestions.at(std::size_t(row)), most_letters),
       faq.technicalIssueAnswers.at(std::size_t(row)));
}
void FAQPopup::DisplayAccountIssues(int row) {
  const auto& faq = *FAQSystem::instance;
  show(LimitStringSize(faq.accountIssueQuestions.at(std::size_t(row)), most_letters),
       faq.accountIssueAnswers.at(std::size_t(row)));
}

void FAQPopup::show_tips(const std::string& heading, const FAQSystem::Texts& tips) {
  std::string all;
  for (auto& tip : tips) all += tip + "\n\n";
  show(heading, all);
}
void FAQPopup::DisplayBattingTips() { show_tips("Batting Tips", FAQSystem::instance->battingTips); }
void FAQPopup::DisplayBowlingTips() { show_tips("Bowling Tips", FAQSystem::instance->bowlingTips); }
void FAQPopup::DisplayFieldingTips() { show_tips("Fielding Tips", FAQSystem::instance->fieldingTips); }

// Both pages are as wide as the screen, so the other one lies just outside.
float FAQPopup::beyond() const { return answersRectTransform->size().x; }
void FAQPopup::spread_questions() {  // rows are higher on a tall phone
  constexpr float below = 355, above = 175, usual = 1390, most = 1.24f;
  const float room = canvas_size().y - notch() - below - above;
  const float before = std::exchange(larger_, std::clamp(room / usual, 1.f, most));
  const auto& questions = viewPortRectTransform;
  for (const auto& page : {questions, answersRectTransform}) {
    page->size({page->size().x, room});
    page->y(below + (room - canvas_size().y) / 2);
  }
  for (const auto& one : questions->node().children()) {
    const auto row = one->get<Rect>();
    row->size({row->size().x, row->size().y * larger_ / before});
  }
}
void FAQPopup::spread() {
  spread_for_ = canvas_size();
  spread_questions();
  viewPortRectTransform->x(answers() ? -beyond() : 0);
  answersRectTransform->x(answers() ? 0 : beyond());
  if (answers()) spread_answer();
}
void FAQPopup::update() {
  if (spread_for_ != canvas_size()) spread();
}
void FAQPopup::SetIssueHeading(std::string heading) {
  titleText->text = heading;
  slide(-beyond(), 0);
}
void FAQPopup::BackToQuestions() { slide(0, beyond()); }

void FAQPopup::slide(float questions, float answer) {
  stop_routines();  // ends a slide in the other direction
  start(MoveRectTransfrom(0.2f, viewPortRectTransform, questions));
  start(MoveRectTransfrom(0.2f, answersRectTransform, answer));
}
Routine FAQPopup::MoveRectTransfrom(float slideTime, Ref<Rect> panel, float x) {
  if (slideTime == 0) co_return;
  const Vector2 to{x, panel->at().y};
  for (float progress = 0;;) {
    progress += float(now().delta) / slideTime;
    panel->at(lerp(panel->at(), to, std::min(progress, 1.f)));
    if (distance(panel->at(), to) < 0.1f) break;
    co_await next_fixed_step;
  }
  panel->at(to);
}

bool FAQPopup::answers() const { return answersRectTransform->at().x < 540; }  // half of the narrowest screen
void FAQPopup::back() {
  if (answers()) BackToQuestions();
  else DestroyObj();
}
void FAQPopup::MailTo() { open_mail(); }
void FAQPopup::DestroyObj() {
  AnalyticsManager::RecordEvent("FAQPopUpClose");
  close_pop_up("FAQ");
}

}  // namespace game
