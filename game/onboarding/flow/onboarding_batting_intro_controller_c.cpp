#include "game/onboarding/flow/onboarding_batting_intro_controller_c.hpp"

SCENE_FIELDS(OnboardingBattingIntroController_C)

void OnboardingBattingIntroController_C::ShowMinifield(OnboardingSuccessConditions) {}
void OnboardingBattingIntroController_C::ShowSwipeAnimation(OnboardingSuccessConditions) {}
void OnboardingBattingIntroController_C::ShowTimingIntroSwipeAnimation() {}
void OnboardingBattingIntroController_C::StopTimingIntroSwipeAnimation() {}
void OnboardingBattingIntroController_C::ShowTickMarkAnimation() {}
void OnboardingBattingIntroController_C::ShowCrossMarkAnimation() {}
void OnboardingBattingIntroController_C::ResetBattingIntroUI() {}
void OnboardingBattingIntroController_C::ShoeSwipeObjective() {}
void OnboardingBattingIntroController_C::SetTickStatus(int, OnboardingSuccessConditions) {}
