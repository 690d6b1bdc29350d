// Taps the air in front of what a player should press.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/rect.hpp"

class Beckons : public Component {
 public:
  SCENE_CLASS(Beckons)

 protected:
  void update() override;
};
