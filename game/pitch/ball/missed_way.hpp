// How near was it? After a miss the ball's way is drawn once more, from where it bounced, past the stumps, into the
// keeper's gloves. Only for the eye.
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
  double drawn_since_ = 0;  // 0: it isn't
};

}  // namespace game
