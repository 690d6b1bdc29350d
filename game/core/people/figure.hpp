// Shows or hides a player's body, shadow and bat. The player's components keep running, and still end their balls.
#pragma once
#include "engine/engine.hpp"

namespace game {

inline void show_figure(const Node& player, bool shown) {
  for (const char* part : {"Figure/Body", "Shadow", "Bat/Bat"})
    if (const auto seen = player.find(part)) seen->activate(shown);
}

}  // namespace game
