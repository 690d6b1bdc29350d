// Tells the coach how a ball was played, a moment after it, and stops the ball that teaches timing in the air.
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
  void forget() { stop_routines(); }  // the next ball is prepared
  Routine hang();
  Routine report_shot(int window, int sector);
  Routine report_none();
};

}  // namespace game
