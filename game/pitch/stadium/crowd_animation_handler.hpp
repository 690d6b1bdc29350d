// The crowd's three layers have other shapes in each arena.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

class CrowdAnimationHandler : public Component {
 public:
  Ref<MeshRenderer> lightMeshFilter, mediumMeshFilter, darkMeshFilter;
  std::vector<Mesh> lightMeshes, mediumMeshes, darkMeshes;  // 14 each

  void UpdateMeshes();

  SCENE_CLASS(CrowdAnimationHandler)

 protected:
  void enabled() override;
  void started() override { UpdateMeshes(); }

 private:
  void OnPlayCrowdAnimation(bool) {}  // the look stays: colours belong to StadiumTextureSwitch
};

}  // namespace game
