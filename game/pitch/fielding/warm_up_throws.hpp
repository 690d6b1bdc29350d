// Before the first ball the fielders throw balls to each other: from far away one sees that somebody is at home.
// Between the overs they stand in a round, with one ball.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class WarmUpThrows : public Component {
 public:
  static Ref<WarmUpThrows>& instance;

  void begin(bool in_a_round = false);
  void end();

  SCENE_CLASS(WarmUpThrows)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void started() override;
  void update() override;

 private:
  void look_at_ball(Vector3 ball, double time);
  double began_ = -1;
  bool round_ = false;
  int passes_ = 0;  // catches for which somebody has held out his hands
};

}  // namespace game
