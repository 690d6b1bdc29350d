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
  void on_ball_missed();
  void hide();
  void start_drawing() { drawing_start_ = now().game; }
  std::vector<Vector3> path_;
  double drawing_start_ = 0;  // 0: not drawn
};

}  // namespace game
