// Shows how to bowl: a swiping hand, the zone of the pitch to aim at, the task with its count, and a tick or cross.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/tutorial/task_box.hpp"

namespace game {

class OnboardingBowlingIntroController_C : public Component {
 public:
  static Ref<OnboardingBowlingIntroController_C>& instance;

  Ref<Rect> handRect, arrowRect;
  Ref<Rect> correctIconRect, wrongIconRect;
  // Start and ends of the hand's movements.
  Vector2 startPos, hitWicketPos, fullLengthPos, shortLengthPos, legSidePos, offSidePos;
  Ref<TaskBox> task;

  void ShowHitWicketSwipeAnim();
  void ShowFullLenthSwipeAnim();
  void ShowShortLengthSwipeAnim();
  void ShowLegSideSwipeAnim();
  void ShowOffSideAnim();
  void ShowCorrectIconUI();
  void ShowWrongIconUI();
  void ShowSwipeObjective(const std::string& objective, int total);
  void SetTickStatus(int count, int total);
  void ShowLastlevelObjective(const std::string& objective, int total);
  void HideLastlevelObjective() { HideObjectiveHolder(); }
  void ResetBowlingIntroUI();

  SCENE_CLASS(OnboardingBowlingIntroController_C)

 protected:
  void created() override { instance = this; }
  void update() override;

 private:
  struct SwipeHint {
    Vector2 start, end, arrow_position{0, 100};
    float arrow_angle = -90;
    bool is_mirrored = false;
  };
  void show_hand(const SwipeHint& hint);
  void reset_hand();
  void show_icon(const Ref<Rect>& icon);
  void ResetIconElements();
  void show_count(int box_count);
  void start_objective(const std::string& objective, int total, Ease ease);
  void OnObjectiveComplete();
  void HideObjectiveHolder();

  std::string currentObjective;
  int objectivesCompleted = 0, totalObjectives = 0;
  Sequence hand_animation_, icon_animation_;
};

class OnboardingPitchHighlightController_C : public Component {  // lights one zone of the pitch at a time
 public:
  static Ref<OnboardingPitchHighlightController_C>& instance;
  Ref<Node> offsideHighlightObj, legSideHighlightObj, fullLengthHighlightObj, shortLengthHighlightObj,
      yorkerLenghtHighlightObj;

  void ShowOffSideHighlight() { show_zone(offsideHighlightObj); }
  void ShowleSideHighlight() { show_zone(legSideHighlightObj); }
  void ShowShortLengthHighlight() { show_zone(shortLengthHighlightObj); }
  void ShowYorkerHighlight() { show_zone(yorkerLenghtHighlightObj); }

  // ---- promised: the game itself calls none of these
  void ShowFullLengthHighlight() { show_zone(fullLengthHighlightObj); }

  SCENE_CLASS(OnboardingPitchHighlightController_C)

 protected:
  void created() override {
    instance = this;
    stumps_zone_scale_ = yorkerLenghtHighlightObj->local.scale;
  }
  void enabled() override;

 private:
  void show_zone(const Ref<Node>& zone);
  void flatten_stumps_zone();
  Vector3 stumps_zone_scale_;  // size of the light around the stumps
};

}  // namespace game
