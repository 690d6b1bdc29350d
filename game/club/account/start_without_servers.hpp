// Loads what the game knows without a server: its tables and the player's data on this device.
#pragma once
#include "engine/engine.hpp"

namespace game {

void load_tables();
Routine start_without_servers();  // ends when everything is loaded

}  // namespace game
