#include "game/core/widgets/fills_room.hpp"

#include <algorithm>

namespace game {

SCENE_FIELDS(FillsRoom, most)

void FillsRoom::late_update() {
  const Vector2 room = rect_of(node().parent())->size(), own = rect().size();
  const float large = std::min({room.x / own.x, room.y / own.y, most});
  node().local.scale = {large, large, 1};
}

}  // namespace game
