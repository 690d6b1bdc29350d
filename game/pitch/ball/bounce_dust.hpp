// Dust where a ball hits the ground, to show where it bounced. Visual only.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class BounceDust : public Component {  // on the ball
 public:
  Ref<ParticleSystem> dust;

  SCENE_CLASS(BounceDust)

 protected:
  void enabled() override { was_falling_ = false; }
  void late_update() override;

 private:
  Vector3 last_position_;
  bool was_falling_ = false;
};

}  // namespace game
