// Progress towards a goal: a light filling runs ahead, and the solid one follows. The excess can continue as a second
// filling towards the next goal.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class ProgressBarType { ResetOnComplete, NoReset };
constexpr const char* names_of(ProgressBarType) { return "ResetOnComplete, NoReset"; }
enum class ProgressBarTextType { NoText, CurrentText, GoalText };
constexpr const char* names_of(ProgressBarTextType) { return "NoText, CurrentText, GoalText"; }

class ProgressBar_C : public Component {
 public:
  ProgressBarType progressBarType = ProgressBarType::ResetOnComplete;
  ProgressBarTextType progressBarTextType = ProgressBarTextType::GoalText;
  std::string barBgSprite, fillSprite, fullSprite;
  Ref<Bar> fillImageHighlight, fillImage;  // by default the first and second child
  Ref<Picture> fullImage, barBgImage;      // by default the third child
  Ref<Label> progressText;
  Ref<Picture> edge;  // a light at the end of the filling
  float fillDuration = 1;

  // A target of 0 or -1 means endless: the bar is full and reads "∞".
  void UpdateProgress(int current, int target, int nextTarget = -1);
  void UpdateProgressWithAnimation(int current, int target, int nextTarget = -1);
  void grow(int current, int target);  // at once, because something has just landed there
  void ShowInfinityProgress();
  void UpdateTextLabels(int current, int target);
  void InitializeTextLabels();
  void InitializeSprites();

  SCENE_CLASS(ProgressBar_C)

 protected:
  void started() override { InitializeTextLabels(); }

 private:
  void ShowProgressAnimation(int current, int target, int overflow, int nextTarget);
  void fill_next();
  int overflow_ = 0, next_target_ = 0;
  bool labels_ready_ = false;
};

}  // namespace game
