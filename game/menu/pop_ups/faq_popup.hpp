// Help pages: a list of questions, and the answer slides in beside it. The texts are in data/settings/help.json.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class FAQSystem : public Component {
 public:
  static Ref<FAQSystem>& instance;
  using Texts = std::vector<std::string>;

  // A question and its answer have the same index.
  Texts inGameIssueQuestions, inGameIssueAnswers, technicalIssueQuestions, technicalIssueAnswers, accountIssueQuestions,
      accountIssueAnswers;
  Texts battingTips, bowlingTips, fieldingTips;
  JSON_FIELDS(inGameIssueQuestions, inGameIssueAnswers, technicalIssueQuestions, technicalIssueAnswers,
              accountIssueQuestions, accountIssueAnswers, battingTips, bowlingTips, fieldingTips)

  void OpenFAQPopup();
  SCENE_CLASS(FAQSystem)

 protected:
  void created() override;
};

class FAQPopup : public Component {
 public:
  Ref<Label> titleText, questionText, ansText;
  Ref<Rect> viewPortRectTransform, answersRectTransform;  // pages with the questions and with the answer
  Ref<Rect> paper, coach;                                 // the answer's background, and the figure that says it
  Ref<Node> tail;                                         // of the speech bubble

  void DisplayInGameIssues(int row);
  void DisplayTechnicalIssues(int row);
  void DisplayAccountIssues(int row);
  void DisplayBattingTips();
  void DisplayBowlingTips();
  void DisplayFieldingTips();
  void SetIssueHeading(std::string heading);
  void BackToQuestions();
  void MailTo();
  void DestroyObj();
  void back();  // from an answer to the questions; from the questions, closes the pop-up
  static std::string LimitStringSize(const std::string& text, int size);
  SCENE_CLASS(FAQPopup)

 protected:
  void started() override { update_layout(); }
  void update() override;

 private:
  void update_layout();  // fits both pages to the screen
  void layout_questions();
  void layout_answer();
  float off_screen_x() const;  // x of the page that isn't shown
  bool is_answer_open() const;
  void show(const std::string& question, const std::string& answer);
  void show_tips(const std::string& heading, const FAQSystem::Texts& tips);
  void slide(float questions, float answer);
  Routine MoveRectTransfrom(float slideTime, Ref<Rect> panel, float x);

  Vector2 layout_canvas_;
  float row_scale_ = 1;
};

}  // namespace game
