// The routes to the menu's own places. The program adds those into a match and back (app/transitions).
#pragma once
#include "game/core/transitions.hpp"

namespace game {

Transitions menu_transitions();

}  // namespace game
