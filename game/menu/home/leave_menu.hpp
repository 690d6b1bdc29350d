// Every way out of the menu begins here: a match, the restart, a friend's link, a lesson. Who holds something half done
// hears it first and saves or drops it; then pop-ups and what queues are closed, and all screens. The menu comes back
// with its dashboard and nothing else.
#pragma once
#include "engine/engine.hpp"

namespace game {

void leave_menu();
extern Event<>& menu_is_left;  // menu_is_left += {this, &Screen::cancel}: once, when the screen is made

}  // namespace game
