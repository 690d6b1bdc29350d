// Hands what the master server keeps of the player to those whom it concerns.
#pragma once
#include "engine/engine.hpp"

namespace game {

// Begins 2 ms later. A value that can't be used ends it there, and the game goes on with what has been handed out.
Task<> hand_out_player_information(std::string bytes);

}  // namespace game
