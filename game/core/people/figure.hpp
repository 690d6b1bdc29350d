// Shows or hides a player's body, shadow and bat. The player's components keep running, and still end their balls.
#pragma once
#include "engine/engine.hpp"

namespace game {

inline void show_figure(const Node& player, bool shown) {
  for (const char* part : {"Figure/Body", "Shadow", "Bat/Bat"})
    if (const auto part_node = player.find(part)) part_node->activate(shown);
}

}  // namespace game
