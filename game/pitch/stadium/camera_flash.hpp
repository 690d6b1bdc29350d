// Photographers in the crowd: camera flashes at random moments, one after another.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class CameraFlash : public Component {
 public:
  bool flashingOn = true;
  float tMin = 0.05f, tMax = 0.5f;
  std::vector<Ref<Node>> cameraFlashHolders;

  Routine startCameraFlashing();

  SCENE_CLASS(CameraFlash)

 protected:
  void started() override { start(startCameraFlashing()); }
};

}  // namespace game
