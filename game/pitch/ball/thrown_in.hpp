// The ball after a fielder stopped it: it lies in the fielder's hand. If the batters run, the fielder throws it to a
// wicket, else the fielder shows it. Visual only; on the node that the ball's clip moves.
#pragma once
#include "engine/animation/animator.hpp"

namespace game {

class ThrownIn : public Component {
 public:
  Ref<Animator> flight;

  SCENE_CLASS(ThrownIn)

 protected:
  void late_update() override;

 private:
  Vector3 throw_start_;
};

}  // namespace game
