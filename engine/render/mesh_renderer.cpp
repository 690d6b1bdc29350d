/*
 * Lists the scene fields of the two mesh components.
 */
#include "engine/render/mesh_renderer.hpp"

namespace rt {
SCENE_FIELDS(MeshRenderer, mesh, material, casts_shadows, receives_shadows, layer, least, behind)
SCENE_FIELDS_OF(SkinnedMesh, MeshRenderer, figure)
}  // namespace rt
