#include "game/onboarding/flow/onboarding_bowling_intro_controller_c.hpp"

SCENE_FIELDS(OnboardingBowlingIntroController_C)

void OnboardingBowlingIntroController_C::ShowHitWicketSwipeAnim() {}
void OnboardingBowlingIntroController_C::ShowFullLenthSwipeAnim() {}
void OnboardingBowlingIntroController_C::ShowShortLengthSwipeAnim() {}
void OnboardingBowlingIntroController_C::ShowLegSideSwipeAnim() {}
void OnboardingBowlingIntroController_C::ShowOffSideAnim() {}
void OnboardingBowlingIntroController_C::ShowSwipeObjective(const std::string&, int) {}
void OnboardingBowlingIntroController_C::ShowCorrectIconUI() {}
void OnboardingBowlingIntroController_C::ShowWrongIconUI() {}
void OnboardingBowlingIntroController_C::SetTickStatus(int, int) {}
void OnboardingBowlingIntroController_C::ShowLastlevelObjective(const std::string&, int) {}
void OnboardingBowlingIntroController_C::HideLastlevelObjective() {}
void OnboardingBowlingIntroController_C::ResetBowlingIntroUI() {}
