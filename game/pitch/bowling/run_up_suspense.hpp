// Announces the release of the ball. Drums and claps get faster during the run-up, and a ring closes where the batter's
// thumb is: when it is closed, the ball is released and the player may swipe. Only pictures and sound.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BowlerController2;

class RunUpSuspense : public Component {
 public:
  Ref<Group> shown;
  Ref<Node> ring, ball;

  SCENE_CLASS(RunUpSuspense)

 protected:
  void enabled() override;
  void late_update() override;

 private:
  void on_run_up_started();
  void on_delivery_started();
  void on_ball_released();
  void hide();
  Routine play_drum();
  Ref<RunningRoutine> drumming_;
  Ref<BowlerController2> bowler_;
  double run_up_start_ = 0, last_beat_time_ = 0, release_time_ = 0;  // game time
};

}  // namespace game
