// The routes to the menu's own places. The program adds those into a match and back (app/ways).
#pragma once
#include "game/core/ways.hpp"

namespace game {

Ways ways_of_the_menu();

}  // namespace game
