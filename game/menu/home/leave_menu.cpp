#include "game/menu/home/leave_menu.hpp"

#include "engine/ui/views.hpp"
#include "game/club/career/achievement_manager.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/parts/click_blocker_c.hpp"

namespace game {

Event<>& on_leave_menu = initially();

void leave_menu() {
  on_leave_menu();
  close_pop_ups_except({"ForceRestart", "ForceUpdate"});  // these matter everywhere in the game
  AchievementManager::on_pop_ups_dropped();
  if (const auto menu = MainMenu_C::instance) menu->GetScrollBackToDashBoardpanel();
  if (const auto blocker = ClickBlocker_C::instance) blocker->CloseClickBlocker();
  for (const auto& view : open_views("MainMenu"))
    if (view->name != "MatchMaking") view->hide(true);  // the waiting screen covers the change
}

}  // namespace game
