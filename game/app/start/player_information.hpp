// Distributes the player's data from the master server to the parts of the game.
#pragma once
#include "engine/engine.hpp"

namespace game {

// Starts after 2 ms. An invalid value ends it, and the game continues with what has been distributed so far.
Task<> distribute_player_information(std::string bytes);

}  // namespace game
