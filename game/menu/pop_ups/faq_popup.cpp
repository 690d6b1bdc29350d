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
  read_json(read_whole_file(installed_path("data/settings/help.json")).value(), *this);
  for (auto* tips : {&battingTips, &bowlingTips, &fieldingTips}) {
    for (auto& tip : *tips) tip = "-<indent=2%>" + tip + "</indent>";
    tips->front().insert(0, "\n");
  }
}

void FAQSystem::OpenFAQPopup() {
  if (NavigationManager::open_without_queue("FAQ")) AnalyticsManager::RecordEvent("FAQPopUpOpen");
}

// ---- the pop-up

constexpr int max_question_length = 35;
std::string FAQPopup::LimitStringSize(const std::string& text, int size) {
  const auto utf16 = to_utf16(text);
  return int(utf16.size()) <= size ? text : to_utf8(utf16.substr(0, std::size_t(size))) + "...";
}

void FAQPopup::show(const std::string& question, const std::string& answer) {
  questionText->text = question;
  ansText->text = answer;
  layout_answer();
}
// Short answers get larger letters. The coach fills the room below the text.
void FAQPopup::layout_answer() {
  constexpr float max_font_size = 58, min_font_size = 44, padding = 250, padding_below = 56, margin_above = 70,
                  gap = 90, overlap_with_button = 85;
  const auto& text = ansText->text;  // may begin and end with empty lines
  const auto leading_breaks = text.find_first_not_of('\n'),
             trailing_breaks = text.size() - 1 - text.find_last_not_of('\n');
  const float free_height = answersRectTransform->size().y - margin_above;
  float text_height = 0, line_height = 0, paper_height = 0;
  for (ansText->size = max_font_size;; ansText->size -= 2) {
    text_height = ansText->text_size().y + 2;
    line_height = ansText->size * ansText->line_height;
    paper_height = text_height - line_height * float(leading_breaks + trailing_breaks) + padding;
    if (paper_height < free_height * (ansText->size > min_font_size ? 0.55f : 1)) break;
  }
  const auto text_rect = ansText->node().get<Rect>();
  text_rect->size({text_rect->size().x, text_height});
  text_rect->y(padding_below - line_height * float(trailing_breaks));
  paper->size({paper->size().x, paper_height});

  // The figure is visible from cap to belt. Its arms must not be wider than the button in front of it.
  constexpr float cap_fraction = 0.08f, belt_fraction = 0.64f, min_height = 800, max_height = 1750,
                  width_ratio = 7 / 11.f, min_visible_height = 260;
  const float visible_height = free_height - paper_height - gap + overlap_with_button,
              figure_height = std::clamp(visible_height / (belt_fraction - cap_fraction), min_height, max_height);
  coach->node().activate(visible_height > min_visible_height);
  tail->activate(visible_height > min_visible_height);
  coach->size({coach->size().x, visible_height});
  const auto figure = coach->node().child(0)->get<Rect>();
  figure->size({figure_height * width_ratio, figure_height});
  figure->y(figure_height * cap_fraction +
            std::min(0.f, figure_height * (belt_fraction - cap_fraction) - visible_height));
}
void FAQPopup::DisplayInGameIssues(int row) {
  const auto& faq = *FAQSystem::instance;
  show(LimitStringSize(faq.inGameIssueQuestions.at(std::size_t(row)), max_question_length),
       faq.inGameIssueAnswers.at(std::size_t(row)));
}
void FAQPopup::DisplayTechnicalIssues(int row) {
  const auto& faq = *FAQSystem::instance;
  show(LimitStringSize(faq.technicalIssueQuestions.at(std::size_t(row)), max_question_length),
       faq.technicalIssueAnswers.at(std::size_t(row)));
}
void FAQPopup::DisplayAccountIssues(int row) {
  const auto& faq = *FAQSystem::instance;
  show(LimitStringSize(faq.accountIssueQuestions.at(std::size_t(row)), max_question_length),
       faq.accountIssueAnswers.at(std::size_t(row)));
}

void FAQPopup::show_tips(const std::string& heading, const FAQSystem::Texts& tips) {
  std::string text;
  for (auto& tip : tips) text += tip + "\n\n";
  show(heading, text);
}
void FAQPopup::DisplayBattingTips() { show_tips("Batting Tips", FAQSystem::instance->battingTips); }
void FAQPopup::DisplayBowlingTips() { show_tips("Bowling Tips", FAQSystem::instance->bowlingTips); }
void FAQPopup::DisplayFieldingTips() { show_tips("Fielding Tips", FAQSystem::instance->fieldingTips); }

// Both pages are as wide as the screen, so the other one lies just outside.
float FAQPopup::off_screen_x() const { return answersRectTransform->size().x; }
void FAQPopup::layout_questions() {  // rows are higher on a tall phone
  constexpr float margin_below = 355, margin_above = 175, normal_height = 1390, max_scale = 1.24f;
  const float free_height = canvas_size().y - notch_height() - margin_below - margin_above;
  const float old_scale = std::exchange(row_scale_, std::clamp(free_height / normal_height, 1.f, max_scale));
  const auto& questions = viewPortRectTransform;
  for (const auto& page : {questions, answersRectTransform}) {
    page->size({page->size().x, free_height});
    page->y(margin_below + (free_height - canvas_size().y) / 2);
  }
  for (const auto& child : questions->node().children()) {
    const auto row = child->get<Rect>();
    row->size({row->size().x, row->size().y * row_scale_ / old_scale});
  }
}
void FAQPopup::update_layout() {
  layout_canvas_ = canvas_size();
  layout_questions();
  viewPortRectTransform->x(is_answer_open() ? -off_screen_x() : 0);
  answersRectTransform->x(is_answer_open() ? 0 : off_screen_x());
  if (is_answer_open()) layout_answer();
}
void FAQPopup::update() {
  if (layout_canvas_ != canvas_size()) update_layout();
}
void FAQPopup::SetIssueHeading(std::string heading) {
  titleText->text = heading;
  slide(-off_screen_x(), 0);
}
void FAQPopup::BackToQuestions() { slide(0, off_screen_x()); }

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

bool FAQPopup::is_answer_open() const { return answersRectTransform->at().x < 540; }  // half of the narrowest screen
void FAQPopup::back() {
  if (is_answer_open()) BackToQuestions();
  else DestroyObj();
}
void FAQPopup::MailTo() { open_mail(); }
void FAQPopup::DestroyObj() {
  AnalyticsManager::RecordEvent("FAQPopUpClose");
  close_pop_up("FAQ");
}

}  // namespace game
