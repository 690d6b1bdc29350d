// Tells the coach how a ball was played, with a short delay. Also stops the ball of the timing intro in the air.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

class ShotReport : public Component {
 public:
  SCENE_CLASS(ShotReport)

 protected:
  void enabled() override;

 private:
  void on_ball_release();
  void on_ball_at_stumps();
  void on_shot(const Texts& message);
  void cancel_reports() { stop_routines(); }  // called when the next ball is prepared
  Routine stop_ball();
  Routine report_shot(int window, int sector);
  Routine report_no_shot();
};

}  // namespace game
