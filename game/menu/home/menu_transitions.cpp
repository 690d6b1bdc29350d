#include "game/menu/home/menu_transitions.hpp"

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
#include "game/menu/line_up/team_screen_c.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"

namespace game {

Transitions menu_transitions() {
  Transitions result;
  result.open_shop = [](bool is_out_of_funds) {
    if (!is_out_of_funds) return MainMenu_C::instance->GoToShop();
    const auto navigation = NavigationManager::instance;  // don't interrupt a player who is about to play
    if (navigation && MainMenu_C::instance && navigation->currentScreen() != ScreenNames::MatchMaking)
      navigation->GoToShop();
  };
  result.open_upgrades = [] { NavigationManager::instance->OpenCharUpgradeScreen(); };
  AchievementNotice::must_wait = [] {
    const auto homecoming = find_any<Homecoming>();
    const auto navigation = NavigationManager::instance;
    const auto dashboard = Dashboard_C::instance;
    return (homecoming && homecoming->is_celebrating()) ||
           (dashboard && dashboard->hambergerButtonsHolder->shown()) ||  // the notice would cover the open side menu
           (navigation && navigation->currentScreen() == ScreenNames::MatchMaking);
  };
  result.show_menu_over_match = [] { MainCanvasController::instance->SetMainMenuUIState(true); };

  result.on_menu_paused = [] {
    if (const auto& figure = InventoryCharacterController::instance) figure->UpdateCharacterPosOnMinimiseGame();
    if (Tactics_C::instance) Tactics_C::instance->OnMinimize();
    if (TeamScreen_C::instance) TeamScreen_C::instance->OnMinimize();
  };
  result.on_menu_away = ChestSlots_C::OnMinimiseGame;

  result.on_match_started = [] {  // the menu's canvas is drawn over the match
    if (MainMenuCameraController::instance) MainMenuCameraController::instance->UpdateDepthOnGameOver();
  };
  result.on_statistics_known = [] {
    QuestManager::UpdateQuestObjectiveCountProgress(PlayerRoster2::instance().characterStats);
  };
  result.save_match_statistics = [] { QuestManager::save_match_progress(PlayerRoster2::instance().characterStats); };
  result.on_chest_won = [] {
    ChestSlots_C::RequestRewardChestOnGameOver(std::to_string(ChestSlots_C::lastPopulatedChestId));
  };
  result.offer_fee_refund = [] { NavigationManager::instance->OpenRevertElixirPopUp(); };
  return result;
}

}  // namespace game
