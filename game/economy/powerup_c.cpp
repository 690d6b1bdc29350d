#include "game/economy/powerup_c.hpp"

SCENE_FIELDS(Powerup_C)
