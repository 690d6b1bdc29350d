// Visible things in the world. They cost nothing while nobody draws.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/material.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Mesh {  // "ball" is assets/meshes/ball.mesh; it may be changed at any time
  std::string name;
  explicit operator bool() const { return !name.empty(); }
  bool operator==(const Mesh&) const = default;
};
inline bool read_value(std::string_view text, Mesh& value) {
  value.name = text;
  return true;
}

struct MeshRenderer : Component {
  Mesh mesh;
  MaterialPtr material;
  bool casts_shadows = true, receives_shadows = true;
  int layer = 0;      // cameras can leave out layers
  float least = 0;    // minimum height, as a part of the picture, for what must be visible from everywhere
  float behind = 0;   // moved away from the camera by this many radii, to be the rim of what is at its place
  float opacity = 1;  // below 1 the figure is translucent, but its inner surfaces stay hidden

  Material& own_material();  // a copy for this renderer alone, until `material` is replaced

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(MeshRenderer)

 private:
  MaterialPtr own_copy_;
};

// A mesh on the bones of a figure: the nodes below `figure` with the names in data/tables/skeleton.tsv.
struct SkinnedMesh : MeshRenderer {
  Ref<Node> figure;  // none: the nearest parent that has bones
  SCENE_CLASS(SkinnedMesh)
};

}  // namespace rt
