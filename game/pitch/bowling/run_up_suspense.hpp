// Announces the release of the ball. Drums and claps get faster during the run-up, and a ring closes where the batter's
// thumb is: when it is closed, the ball is released and the player may swipe. Only pictures and sound.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class RunUpSuspense : public Component {
 public:
  Ref<Group> shown;
  Ref<Node> ring, ball;

  SCENE_CLASS(RunUpSuspense)

 protected:
  void enabled() override;
  void late_update() override;

 private:
  void he_runs();
  void ball_is_chosen();
  void lets_go();
  void end();
  Routine drum();
  Ref<Running> drumming_;
  double runs_since_ = 0, last_beat_ = 0, lets_go_at_ = 0;  // game time
};

}  // namespace game
