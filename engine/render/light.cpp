/*
 * Holds the daylight and shadow settings, and lists fields of Light.
 */
#include "engine/render/light.hpp"

namespace rt {

Daylight& daylight = initially();
bool& shadows_allowed = initially(true);
float& shadow_distance = initially(70.f);

SCENE_FIELDS(Light, color, intensity, shadows)

}  // namespace rt
