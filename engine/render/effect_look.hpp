// What only few trails and particles need, beside them on their node.
#pragma once
#include "engine/runtime/scene.hpp"

namespace rt {

struct EffectLook : Component {
  bool whole = false;       // a trail that is thin at its ends, and fades everywhere at once
  bool flutters = false;    // particles turn like paper
  bool of_picture = false;  // not of the world: seen also while the world is shown late
  float largest = 0.5f;     // of a particle, by its distance: none fills the picture
  SCENE_CLASS(EffectLook)
};

}  // namespace rt
