#include "game/menu/home/ways_of_the_menu.hpp"

#include "game/club/career/achievement_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/menu/cards/inventory_character_controller.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/homecoming.hpp"
#include "game/menu/home/main_canvas_controller.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/home/main_menu_camera_controller.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/line_up/tactics_c.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"

namespace game {

Ways ways_of_the_menu() {
  Ways ways;
  ways.to_shop = [](bool cannot_pay) {
    if (!cannot_pay) return MainMenu_C::instance->GoToShop();
    const auto navigation = NavigationManager::instance;  // don't interrupt a player who is about to play
    if (navigation && MainMenu_C::instance && navigation->currentScreen() != ScreenNames::MatchMaking)
      navigation->GoToShop();
  };
  ways.to_upgrades = [] { NavigationManager::instance->OpenCharUpgradeScreen(); };
  AchievementNotice::waits = [] {
    const auto homecoming = find_any<Homecoming>();
    const auto navigation = NavigationManager::instance;
    const auto dashboard = Dashboard_C::instance;
    return (homecoming && homecoming->celebrates()) ||
           (dashboard && dashboard->hambergerButtonsHolder->shown()) ||  // the notice would cover the open side menu
           (navigation && navigation->currentScreen() == ScreenNames::MatchMaking);
  };
  ways.menu_over_match = [] { MainCanvasController::instance->SetMainMenuUIState(true); };

  ways.menu_is_put_aside = [] {
    if (const auto& figure = InventoryCharacterController::instance) figure->UpdateCharacterPosOnMinimiseGame();
    if (Tactics_C::instance) Tactics_C::instance->OnMinimize();
  };
  ways.menu_was_away = ChestSlots_C::OnMinimiseGame;

  ways.match_begins = [] {  // the menu's canvas is drawn over the match
    if (MainMenuCameraController::instance) MainMenuCameraController::instance->UpdateDepthOnGameOver();
  };
  ways.figures_are_known = [] {
    QuestManager::UpdateQuestObjectiveCountProgress(PlayerRoster2::instance().characterStats);
  };
  ways.figures_are_put_aside = [] { QuestManager::put_aside(PlayerRoster2::instance().characterStats); };
  ways.chest_is_won = [] {
    ChestSlots_C::RequestRewardChestOnGameOver(std::to_string(ChestSlots_C::lastPopulatedChestId));
  };
  ways.fee_can_come_back = [] { NavigationManager::instance->OpenRevertElixirPopUp(); };
  return ways;
}

}  // namespace game
