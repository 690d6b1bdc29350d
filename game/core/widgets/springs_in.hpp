// A panel that comes towards the player as it opens. No tween: those end when a match does.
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
  Real since_{};
  bool at_rest_ = true;
};

}  // namespace game
