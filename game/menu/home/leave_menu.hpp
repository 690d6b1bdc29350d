// The single way out of the menu, used for a match, a restart, a friend's link and a lesson. Screens with unfinished
// edits are told first and save or drop them. Then all pop-ups, queues and screens close, so the menu returns with only
// its dashboard.
#pragma once
#include "engine/engine.hpp"

namespace game {

void leave_menu();
extern Event<>& on_leave_menu;  // subscribe once, when the screen is created: on_leave_menu += {this, &Screen::cancel}

}  // namespace game
