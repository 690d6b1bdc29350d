#include "game/core/scene_parts.hpp"  // makes them known to scene files

namespace game {

SCENE_FIELDS(Rotate)
SCENE_FIELDS(RotateObj)
SCENE_FIELDS(RotationBlocker)
SCENE_FIELDS(DestroyObj, &DestroyObj::DestroySelf)

}  // namespace game
