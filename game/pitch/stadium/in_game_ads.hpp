// Adverts on the boundary boards. One service changes the picture of a board every 15 seconds. Another one measures
// what players see, and needs the active camera.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

class BidStackInGameAdsManager : public Component {
 public:
  MaterialPtr board;                 // the surface of "boundaryleaderboard_test"
  std::vector<TexturePtr> pictures;  // shown in turn
  Routine RefreshAds();
  SCENE_CLASS(BidStackInGameAdsManager)

 protected:
  void enabled() override;
  void disabled() override;
  void started() override { start(RefreshAds()); }
};

class GadsmeAdManager : public Component {
 public:
  static Ref<GadsmeAdManager>& instance;
  Ref<Object> mainCamera;  // of the running scene
  void Initialise();
  void EventOnCameraRefRecieved(const Ref<Object>& camera);
  SCENE_CLASS(GadsmeAdManager)

 protected:
  void created() override;
  void enabled() override;
  void started() override { Initialise(); }
};

}  // namespace game
