// After a miss, draws the ball's path again, from the bounce past the stumps to the keeper's gloves, to show how close
// it was. Visual only.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class MissedWay : public Component {  // on a node with a trail
 public:
  Ref<Node> ball, line;

  SCENE_CLASS(MissedWay)

 protected:
  void enabled() override;
  void late_update() override;

 private:
  void ball_is_missed();
  void end();
  void draw() { drawn_since_ = now().game; }
  std::vector<Vector3> way_;
  double drawn_since_ = 0;  // 0: not drawn
};

}  // namespace game
