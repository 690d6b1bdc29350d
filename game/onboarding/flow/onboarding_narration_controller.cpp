#include "game/onboarding/flow/onboarding_narration_controller.hpp"

SCENE_FIELDS(OnboardingNarrationController)

void OnboardingNarrationController::InitBattingIntroNarration() {}
void OnboardingNarrationController::InitBattingTutBeginningNarration() {}
void OnboardingNarrationController::InitBowlingIntroNarration() {}
void OnboardingNarrationController::ContinueToNextDialogue() {}
void OnboardingNarrationController::ShowAllText() {}
void OnboardingNarrationController::ProcessOutcomeForBatting(bool) {}
void OnboardingNarrationController::ProcessOutcomeForBowling(bool) {}
void OnboardingNarrationController::CloseNarrationUI() {}
OnboardingSuccessConditions OnboardingNarrationController::GetCurrentSuccessCondition() const { return {}; }
OnboardingBowlingSuccessCondition OnboardingNarrationController::GetBowlingIntroSuccessCondition() const { return {}; }
int OnboardingNarrationController::GetBowlingIntroTarget() const { return {}; }
const std::string& OnboardingNarrationController::GetOnBoardingBattingIntroDialogueText() const {
  return lines_.battingNarrationData.at(0).CoachDialogues.at(0).dialouge;
}
