// Scroll positions that centre an item of a list.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

struct Bounds {
  Vector3 center, size;
};

struct UIExtensions {
  // The source's bounds in the target's coordinates.
  static Bounds TransformBoundsTo(const Ref<Rect>& source, const Ref<Node>& target);
  // 0 if there is no room to scroll.
  static float NormalizeScrollDistance(const Scroll& list, int axis, float distance);

  // ---- promised: the game itself calls none of these
  static float ScrollToCentre(const Scroll& list, const Ref<Rect>& target);  // 1: the top
};

}  // namespace game
