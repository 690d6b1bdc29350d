// Options that few trails and particles need, in a component beside them.
#pragma once
#include "engine/runtime/scene.hpp"

namespace rt {

struct EffectLook : Component {
  bool whole = false;     // a trail that is thin at its ends, and fades everywhere at once
  bool flutters = false;  // particles turn like paper
  // These particles belong to the picture, not to the match, so they are visible even while the match is shown late.
  bool of_picture = false;
  float largest = 0.5f;  // greatest size of a particle, relative to its distance: none may fill the picture
  SCENE_CLASS(EffectLook)
};

}  // namespace rt
