// Small animations that draw attention to a node.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Beckons : public Component {  // taps the air in front of a button that the player should press
 public:
  SCENE_CLASS(Beckons)

 protected:
  void update() override;
};

class Pulses : public Component {  // its picture pulses in brightness
 public:
  SCENE_CLASS(Pulses)

 protected:
  void update() override;
};

class Rattles : public Component {  // hops and shakes now and then, like something with contents
 public:
  SCENE_CLASS(Rattles)

 protected:
  void update() override;
};

class Gleams : public Component {  // a light sweeps over it now and then
 public:
  float from = -400, to = 400, every = 3.4f, seconds = 0.6f;
  SCENE_CLASS(Gleams)

 protected:
  void update() override;
};

class RisesAway : public Component {  // a message that rises, fades and hides itself
 public:
  float seconds = 1.6f;
  SCENE_CLASS(RisesAway)

 protected:
  void enabled() override;
};

}  // namespace game
