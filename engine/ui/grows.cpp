#include "engine/ui/grows.hpp"

#include <algorithm>

namespace rt {

SCENE_FIELDS(Grows, with, least, most)

// An element that stretches must still fill its parent.
void Grows::late_update() {
  const Vector2 parent_size = rect_of(node().parent())->size();
  const float size = std::clamp(parent_size.y / with, least, most);
  node().local.scale = {size, size, 1};
  const Anchor anchor = rect().anchor();
  if (anchor.min.x < anchor.max.x) rect().size(parent_size / size);
}

}  // namespace rt
