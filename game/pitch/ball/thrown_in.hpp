// What becomes of a ball that was stopped: it lies in the fielder's hand. If they run, he throws it to the bowler's
// wicket, else he shows it. Only for the eye; on the node that the ball's clip moves.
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
  Vector3 from_;
};

}  // namespace game
