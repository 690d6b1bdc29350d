// What the game knows without a server: its tables, and the player as his device has kept him.
#pragma once
#include "engine/engine.hpp"

namespace game {

void make_tables();
Routine start_without_servers();  // ends when all of it is there

}  // namespace game
