// The ground of a stadium: lawn, soil of the pitch, and colour of the rope. Valid while the stadium is shown.
#pragma once
#include "engine/engine.hpp"

namespace game {

class Turf : public Component {
 public:
  int stadium = 12;
  Ref<Node> air;  // optional: particles in the air, if visual effects are on
  static void preload(int stadium);
  SCENE_CLASS(Turf)

 private:
  void enabled() override;
};

}  // namespace game
