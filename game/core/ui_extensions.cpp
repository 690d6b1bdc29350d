#include "game/core/ui_extensions.hpp"

namespace game {

Bounds UIExtensions::TransformBoundsTo(const Ref<Rect>& source, const Ref<Node>& target) {
  if (!source) return {};
  const Matrix to_target = target->matrix().inverse();
  Vector3 low{3e38f, 3e38f, 3e38f}, high = -low;
  for (Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
    const Vector2 corner_point = source->point(corner);
    const Vector3 in_target = to_target.point({corner_point.x, corner_point.y, 0});
    low = {std::min(low.x, in_target.x), std::min(low.y, in_target.y), std::min(low.z, in_target.z)};
    high = {std::max(high.x, in_target.x), std::max(high.y, in_target.y), std::max(high.z, in_target.z)};
  }
  return {(low + high) * 0.5f, high - low};
}

float UIExtensions::NormalizeScrollDistance(const Scroll& list, int axis, float distance) {
  const Vector3 content = TransformBoundsTo(list.content, &list.node()).size;
  const Vector2 view = list.rect().size();
  const float scroll_range = axis == 0 ? content.x - view.x : content.y - view.y;
  return scroll_range == 0 ? 0 : distance / scroll_range;
}

float UIExtensions::ScrollToCentre(const Scroll& list, const Ref<Rect>& target) {
  const float centre = (0.5f - list.rect().pivot().y) * list.rect().size().y;
  const float below = centre - TransformBoundsTo(target, &list.node()).center.y;
  return std::clamp(list.position().y - NormalizeScrollDistance(list, 1, below), 0.f, 1.f);
}

}  // namespace game
