// Where a six comes down: spectators leap for it, and paper flies; over the roof it ends as a star. Only for the eye.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"
#include "game/ball/flights.hpp"

class SixLanding : public Component {
 public:
  static inline Ref<SixLanding>& instance = initially();

  Ref<Node> crowd;  // its children stand round the place, the nearest first
  Ref<ParticleSystem> paper, star;

  void await(Vector3 place, double seconds, Ending ending);
  void leave() { crowd->activate(false); }

  SCENE_CLASS(SixLanding)

 protected:
  void created() override { instance = this; }
  void started() override { leave(); }
  void update() override;

 private:
  double lands_ = 0;
  Ending ending_ = Ending::behind;
  void land();
};
