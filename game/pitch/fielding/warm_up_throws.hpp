// Before the first ball the fielders throw balls to each other, so that the distant field looks alive. Between overs
// they stand in a circle, with one ball.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class WarmUpThrows : public Component {
 public:
  static Ref<WarmUpThrows>& instance;

  void begin(bool in_circle = false);
  void end();

  SCENE_CLASS(WarmUpThrows)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void started() override;
  void update() override;

 private:
  void look_at_ball(Vector3 ball, double time);
  double start_time_ = -1;
  bool in_circle_ = false;
  int catch_count_ = 0;  // number of catches for which a fielder has reached out
};

}  // namespace game
