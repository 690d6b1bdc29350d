// Selects the meshes of the crowd's three layers for each arena.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

class CrowdAnimationHandler : public Component {
 public:
  Ref<MeshRenderer> lightMeshFilter, mediumMeshFilter, darkMeshFilter;
  std::vector<Mesh> lightMeshes, mediumMeshes, darkMeshes;  // 14 of each

  void UpdateMeshes();

  SCENE_CLASS(CrowdAnimationHandler)

 protected:
  void enabled() override;
  void started() override { UpdateMeshes(); }

 private:
  void OnPlayCrowdAnimation(bool) {}  // no effect here: StadiumTextureSwitch changes the colours
};

}  // namespace game
