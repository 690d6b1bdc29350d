// What catches the eye for a moment.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

class Beckons : public Component {  // taps the air in front of what a player should press
 public:
  SCENE_CLASS(Beckons)

 protected:
  void update() override;
};

class RisesAway : public Component {  // a message that goes up, fades and hides itself
 public:
  float seconds = 1.6f;
  SCENE_CLASS(RisesAway)

 protected:
  void enabled() override;
};
