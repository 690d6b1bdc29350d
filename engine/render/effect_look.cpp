/*
 * Lists the fields of EffectLook, all four, for SCENE_FIELDS.
 */
#include "engine/render/effect_look.hpp"

namespace rt {
SCENE_FIELDS(EffectLook, whole, flutters, of_picture, largest)
}  // namespace rt
