#include "game/onboarding/flow/onboarding_scene_m.hpp"

#include "game/batting/batting_m.hpp"
#include "game/match/rules/match_context.hpp"
#include "game/onboarding/sim/lesson.hpp"

SCENE_FIELDS(OnboardingScene_M)

void OnboardingScene_M::created() {
  if (instance) return node().destroy();
  instance = this;
  begin_lesson();
}

void OnboardingScene_M::started() {
  wire_lesson();
  if (wanted_lesson >= 0) start_lesson(wanted_lesson);
}

void OnboardingScene_M::SetCurrentGameMode(GameMode mode) {
  currentGameMode = mode;
  if (Batting_M::instance) Batting_M::instance->isPlayerBatting = IsPlayerBatting();
}
