// A ball is about to be let go. The stands drum and clap with the bowler's run, ever faster; and where the
// batter's thumb lies a ring closes: once it has, the ball leaves the hand, and he may swipe. Only for ear and eye.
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
