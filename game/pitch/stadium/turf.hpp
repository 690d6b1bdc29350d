// What a stadium is played on: the lawn, the soil of the pitch, and the rope's colour. It holds while the stadium is
// shown.
#pragma once
#include "engine/engine.hpp"

namespace game {

class Turf : public Component {
 public:
  int stadium = 12;
  Ref<Node> air;  // what flies about there, if anything; only for who wants effects
  static void read_ahead(int stadium);
  SCENE_CLASS(Turf)

 private:
  void enabled() override;
};

}  // namespace game
