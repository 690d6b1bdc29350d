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
  void ball_released();
  void ball_at_stumps();
  void shot_known(const Texts& message);
  void forget() { stop_routines(); }  // called when the next ball is prepared
  Routine hang();
  Routine report_shot(int window, int sector);
  Routine report_none();
};

}  // namespace game
