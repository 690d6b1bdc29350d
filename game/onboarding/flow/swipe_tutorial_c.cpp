#include "game/onboarding/flow/swipe_tutorial_c.hpp"

SCENE_FIELDS(SwipeTutorial_C)
