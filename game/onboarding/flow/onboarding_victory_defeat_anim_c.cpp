#include "game/onboarding/flow/onboarding_victory_defeat_anim_c.hpp"

SCENE_FIELDS(OnboardingVictoryDefeatAnim_C)

void OnboardingVictoryDefeatAnim_C::ShowVictoryDefeatAnimation(bool) {}
