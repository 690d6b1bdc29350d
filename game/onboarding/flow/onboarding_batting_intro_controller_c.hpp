// Shows where to swipe: a finger on the pitch, the sector on a small field, the task in words, and tick or cross.
#pragma once
#include "engine/ui/widgets.hpp"
#include "game/onboarding/flow/coach_records.hpp"

class OnboardingBattingIntroController_C : public Component {
 public:
  static inline Ref<OnboardingBattingIntroController_C>& instance = initially();

  void ShowMinifield(OnboardingSuccessConditions asked);
  void ShowSwipeAnimation(OnboardingSuccessConditions asked);
  void ShowTimingIntroSwipeAnimation();
  void StopTimingIntroSwipeAnimation();
  void ShowTickMarkAnimation();
  void ShowCrossMarkAnimation();
  void ResetBattingIntroUI();
  void ShoeSwipeObjective();
  void SetTickStatus(int count, OnboardingSuccessConditions asked);

  SCENE_CLASS(OnboardingBattingIntroController_C)
};
