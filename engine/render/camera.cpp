/*
 * Lists the fields of Camera for SCENE_FIELDS; shift and aside aren't among them.
 */
#include "engine/render/camera.hpp"

namespace rt {
SCENE_FIELDS(Camera, fov, orthographic, depth, clear, background, near_plane, far_plane, layers, target, still)
}
