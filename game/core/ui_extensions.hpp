// Scroll positions that bring an item of a list to its middle.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

struct Bounds {
  Vector3 center, size;
};

struct UIExtensions {
  static Bounds TransformBoundsTo(const Ref<Rect>& source,
                                  const Ref<Node>& target);  // around the source, as the target sees it
  static float NormalizeScrollDistance(const Scroll& list, int axis,
                                       float distance);                      // 0 if there is no room to scroll
  static float ScrollToCentre(const Scroll& list, const Ref<Rect>& target);  // 1: the top
};
