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
  struct Hint {
    Vector2 from, to, arrow{0, 100};
    float turn = -90;
    bool mirrored = false;
  };
  void show_hand(const Hint& hint);
  void reset_hand();
  void show_icon(const Ref<Rect>& icon);
  void ResetIconElements();
  void show_count(int boxes);
  void begin_objective(const std::string& objective, int total, Ease way);
  void OnObjectiveComplete();
  void HideObjectiveHolder();

  std::string currentObjective;
  int objectivesCompleted = 0, totalObjectives = 0;
  Sequence hand_, icon_;
};

class OnboardingPitchHighlightController_C : public Component {  // lights one zone of the pitch at a time
 public:
  static Ref<OnboardingPitchHighlightController_C>& instance;
  Ref<Node> offsideHighlightObj, legSideHighlightObj, fullLengthHighlightObj, shortLengthHighlightObj,
      yorkerLenghtHighlightObj;

  void ShowOffSideHighlight() { light(offsideHighlightObj); }
  void ShowleSideHighlight() { light(legSideHighlightObj); }
  void ShowShortLengthHighlight() { light(shortLengthHighlightObj); }
  void ShowYorkerHighlight() { light(yorkerLenghtHighlightObj); }

  // ---- promised: the game itself calls none of these
  void ShowFullLengthHighlight() { light(fullLengthHighlightObj); }

  SCENE_CLASS(OnboardingPitchHighlightController_C)

 protected:
  void created() override { instance = this, halo_ = yorkerLenghtHighlightObj->local.scale; }
  void enabled() override;

 private:
  void light(const Ref<Node>& zone);
  void stumps_break();
  Vector3 halo_;  // size of the light around the stumps
};

}  // namespace game
