// Round shadows under the players where the graphics setting allows no cast ones.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class PlayerShadow : public Component {
 public:
  Ref<Node> shadowParent;  // whom it follows
  Vector3 shadowRotation;

  SCENE_CLASS(PlayerShadow)

 protected:
  void started() override;
  void enabled() override;
  void late_update() override;
};

class ShadowFollow : public Component {  // keeps its own height
 public:
  Ref<Node> parent;

  SCENE_CLASS(ShadowFollow)

 protected:
  void enabled() override { update(); }
  void update() override;
};

}  // namespace game
