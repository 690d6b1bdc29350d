// Invisible volumes that detect each other, without bodies or forces. They are tested at each fixed step, with or
// without a window, and fast ones also along their way. A volume that is enabled over another one enters it at the next
// step.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Volume : Component {
  Vector3 center, size{1, 1, 1};  // a box in the node's frame ...
  float radius = 0;               // ... or a ball, if above 0
  bool moving = false;            // only pairs with at least one moving volume are tested
  Event<Volume&> entered;         // raised on both; the other one's node has a name and tag

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(Volume)

 private:
  friend struct Volumes;
  std::vector<Ref<Volume>> overlapping_;  // those that it overlaps
  Vector3 last_center_;                   // its centre at the last step
  bool is_new_ = true;
};

}  // namespace rt
