#include "engine/render/light.hpp"

namespace rt {
SCENE_FIELDS(Light, color, intensity, shadows)
}
