// A panel that grows towards the player when it opens. It isn't a tween, because the end of a match ends all tweens.
#pragma once
#include "engine/engine.hpp"

namespace game {

class SpringsIn : public Component {
 public:
  float seconds = 0.24f;
  SCENE_CLASS(SpringsIn)

 protected:
  void enabled() override;
  void update() override;

 private:
  RealTime started_at_{};
  bool at_rest_ = true;
};

}  // namespace game
