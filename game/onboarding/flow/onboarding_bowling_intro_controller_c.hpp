// Shows how to bowl: a hand that swipes, the zone of the pitch to aim at, the task with its count, and tick or cross.
#pragma once
#include "engine/ui/widgets.hpp"

class OnboardingBowlingIntroController_C : public Component {
 public:
  static inline Ref<OnboardingBowlingIntroController_C>& instance = initially();

  void ShowHitWicketSwipeAnim();
  void ShowFullLenthSwipeAnim();
  void ShowShortLengthSwipeAnim();
  void ShowLegSideSwipeAnim();
  void ShowOffSideAnim();
  void ShowSwipeObjective(const std::string& objective, int total);
  void ShowCorrectIconUI();
  void ShowWrongIconUI();
  void SetTickStatus(int count, int total);
  void ShowLastlevelObjective(const std::string& objective, int total);
  void HideLastlevelObjective();
  void ResetBowlingIntroUI();

  SCENE_CLASS(OnboardingBowlingIntroController_C)
};
