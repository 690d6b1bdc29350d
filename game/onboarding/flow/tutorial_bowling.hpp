// The bowling part of a beginner's match: what the bot bowls to him.
#pragma once
#include "game/core/palv_event_handler.hpp"

class TutorialBowling : public Component {
 public:
  int lateBowlingInputCount = 0, deliverySpeedWindow = 0;  // balls let go at the wrong moment; how the last one was

  static std::string delivery(int over, int ball);

  SCENE_CLASS(TutorialBowling)

 protected:
  void enabled() override;

 private:
  void shot_known();
  void speed_known(const Texts& speed);
};
