// Round shadows under the figures, for graphics settings without real shadows.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class PlayerShadow : public Component {
 public:
  Ref<Node> shadowParent;  // the node to follow
  Vector3 shadowRotation;

  SCENE_CLASS(PlayerShadow)

 protected:
  void started() override;
  void enabled() override;
  void late_update() override;
};

class ShadowFollow : public Component {  // keeps its height
 public:
  Ref<Node> parent;

  SCENE_CLASS(ShadowFollow)

 protected:
  void enabled() override { update(); }
  void update() override;
};

}  // namespace game
