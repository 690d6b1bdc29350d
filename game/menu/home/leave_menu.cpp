#include "game/menu/home/leave_menu.hpp"

#include "engine/ui/views.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/parts/click_blocker_c.hpp"

namespace game {

Event<>& menu_is_left = initially();

void leave_menu() {
  menu_is_left();
  close_pop_ups_but({"ForceRestart", "ForceUpdate"});  // they are about the game, wherever it is
  if (const auto menu = MainMenu_C::instance) menu->GetScrollBackToDashBoardpanel();
  if (const auto blocker = ClickBlocker_C::instance) blocker->CloseClickBlocker();
  for (const auto& view : open_views("MainMenu"))
    if (view->name != "MatchMaking") view->hide(true);  // it hides the way out
}

}  // namespace game
