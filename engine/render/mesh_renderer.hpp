// Things in the world that can be seen. They cost nothing while nobody draws.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/material.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Mesh {  // "ball" is assets/meshes/ball.mesh; a renderer shows another one as soon as this changes
  std::string name;
  explicit operator bool() const { return !name.empty(); }
  bool operator==(const Mesh&) const = default;
};
inline bool read_value(std::string_view text, Mesh& value) { return value.name = text, true; }

struct MeshRenderer : Component {
  Mesh mesh;
  MaterialPtr material;
  bool casts_shadows = true, receives_shadows = true;
  int layer = 0;      // cameras can leave layers out
  float least = 0;    // as high as this part of the picture at least: what must be seen from everywhere
  float behind = 0;   // so many of its radii farther from the camera than it stands: the rim of what stands there
  float opacity = 1;  // below that one looks through it, but not into it

  Material& own_material();  // a copy for this renderer alone, as long as nobody puts another one in its place

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(MeshRenderer)

 private:
  MaterialPtr own_;
};

// A mesh on the bones of a figure. It looks for a BoneSource on `figure` or above; without one the bones are the nodes
// below `figure` that are named as in data/tables/skeleton.tsv.
struct SkinnedMesh : MeshRenderer {
  Ref<Node> figure;  // none: the nearest parent that has bones
  SCENE_CLASS(SkinnedMesh)
};

}  // namespace rt
