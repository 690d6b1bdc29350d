#include "game/onboarding/flow/onboarding_tutorial_level_m.hpp"

#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "game/bowling/swipe_to_bpc_mapping.hpp"
#include "game/onboarding/flow/onboarding_scene_m.hpp"
#include "game/onboarding/sim/onboarding_game_logic.hpp"
#include "game/onboarding/sim/onboarding_teams.hpp"

SCENE_FIELDS(OnboardingTutorialLevel_M)

OnboardingLevelsSO read_levels() {
  return read_json<OnboardingLevelsSO>(read_whole_file(shipped("data/settings/tutorial_levels.json")).value_or("{}"));
}

void OnboardingTutorialLevel_M::created() {
  instance = this;
  allLevels = read_levels();
}

int OnboardingTutorialLevel_M::GetActiveTutorialLevelNumber() {
  return preferences::get_int("ONBOARDING_ACTIVE_LEVEL", 0);
}
void OnboardingTutorialLevel_M::SetActiveLevel(int level) { preferences::set_int("ONBOARDING_ACTIVE_LEVEL", level); }

void OnboardingTutorialLevel_M::SetbattingLevelScriptableObject(int level) {
  const auto& levels = OnboardingScene_M::isRetryEnabled ? allLevels.retryBattingLevelsScriptableObjects
                                                         : allLevels.battingLevelsScriptableObjects;
  battingLevelScriptableObject = levels.at(std::size_t(level));
  OnboardingGameLogic::InitDataForBatting(battingLevelScriptableObject);
  auto& roster = *OnboardingPlayerRoster::instance;
  roster.UpdatePlayerPlayerTeamConfig(battingLevelScriptableObject.playerTeamConfig);
  roster.UpdateOppoenentTeamConfig(battingLevelScriptableObject.opponentTeamConfig);
  OnboardingTeams::instance->PrepareforNewInnings();
}

void OnboardingTutorialLevel_M::SetBowlingLevelScriptableObject(int level) {
  const auto& levels = OnboardingScene_M::isRetryEnabled ? allLevels.retryBowlingLevelScriptableObjects
                                                         : allLevels.bowlingLevelScriptableObjects;
  bowlingLevelScriptableObject = levels.at(std::size_t(level % 5));
  OnboardingGameLogic::InitDataForBowling(bowlingLevelScriptableObject);
  OnboardingPlayerRoster::instance->UpdatePlayerPlayerTeamConfig(bowlingLevelScriptableObject.playerTeamConfig);
  OnboardingTeams::instance->PrepareforNewInnings();
}

std::string OnboardingTutorialLevel_M::GetDeliveryType() const {
  const auto& bowlers = battingLevelScriptableObject.bowlers;
  const bool intro = OnboardingScene_M::instance->currentIntroMode != OnboardingScene_M::GameMode::None;
  const std::string& swipe =
      intro ? bowlers.at(0).introDeliveries.at(std::size_t(OnboardingGameLogic::pTimmingIntroSuccessCount()))
            : bowlers.at(std::size_t(OnboardingTeams::instance->currentOver))
                  .deliveries.at(std::size_t(OnboardingGameLogic::pCurrentTeamBallsFaced() % 6));
  return SwipeToBpcMapping::GetBpcKeyForDelivery(swipe);
}
