// Invisible volumes that notice each other: no bodies, no forces. What moves far in one step is swept on its way.
// Tested at each fixed step, with or without a window. A volume switched on over another enters at the next step.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Volume : Component {
  Vector3 center, size{1, 1, 1};  // a box in the node's frame ...
  float radius = 0;               // ... or a ball, if above 0
  bool moving = false;            // only pairs with at least one moving volume are tested
  Event<Volume&> entered;         // raised on both; the other one's node has name and tag

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(Volume)

 private:
  friend struct Volumes;
  std::vector<Ref<Volume>> inside_;  // those it overlaps
  Vector3 last_;                     // its centre at the step before
  bool fresh_ = true;
};

}  // namespace rt
