#include "game/onboarding/flow/coach_records.hpp"

#include "game/onboarding/flow/onboarding_scene_m.hpp"

std::vector<float> GetSuccessSectorsAsPerSuccessCondition(OnboardingSuccessConditions asked) {
  using enum OnboardingSuccessConditions;
  switch (asked) {
    case None:
      return {-1};
    case SwipeOffSide:
      return {5, 6, 7, 8, 9};
    case SwipeLegSide:
      return {0, 1, 2, 3, 4};
    case SwipeFront:
      return {3, 4, 5};
    case SwipeBack:
      return {0, 1, 8, 9};
    case Sector_01:
      return {0, 1};
    case Sector_08:
      return {8, 9};
    default:
      return {float(int(asked) - int(Sector_01) + 1)};
  }
}

const CoachDialogues& OnboardingShotOutcomeDialogueData::GetTutorialDialogues(int level) const {
  return (OnboardingScene_M::isRetryEnabled ? GameplayOutcomeDialoguesRetry : GameplayOutcomeDialogues)
      .at(std::size_t(level));
}

CoachLines read_coach_lines(const std::string&) { return {}; }
