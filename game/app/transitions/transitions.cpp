// The answers of `transitions()`: where each transition of the game leads.
#include "game/core/transitions.hpp"

#include "game/app/start/automatic_match.hpp"
#include "game/app/start/force_restart.hpp"
#include "game/app/start/init_scene_manager_m.hpp"
#include "game/app/start/reminders.hpp"
#include "game/app/transitions/scene_loaders.hpp"
#include "game/core/widgets/last_scene.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/match/screens/match_interface.hpp"
#include "game/match/screens/match_interface_bridge.hpp"
#include "game/menu/cards/inventory_character_controller.hpp"
#include "game/menu/home/main_canvas_controller.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/home/main_menu_camera_controller.hpp"
#include "game/menu/home/menu_transitions.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

static bool register_transitions() {
  Transitions& routes = transitions() = menu_transitions();
  routes.on_menu_loaded = [](Node& node) {
    node.add<SceneLoader_1_2_M>();
    node.add<SceneLoader_2_1_M>();
  };
  routes.load_menu = [] {
    if (SceneLoader_2_1_M::instance) SceneLoader_2_1_M::instance->LoadMainMenu();
  };
  routes.uncover_menu = [](bool from_result) {
    if (SceneLoader_2_1_M::instance) SceneLoader_2_1_M::instance->MakeActivemainMenu(from_result);
  };
  routes.reload_match = [](bool rematch) {
    if (rematch) MainCanvasController::isSceneReloadedForRematch = true;
    SceneLoader_1_2_M::instance->ReloadDevarurAdu();
  };
  routes.restart = ForceRestart::RestartGame;
  routes.offer_restart = ForceRestart::ShowForceRestart;
  routes.on_start_failed = InitSceneManager_M::on_request_failed;
  routes.is_restart_offered = ForceRestart::IsPopupVisible;
  routes.on_reconnected = ForceRestart::OnClientConnected;
  routes.on_no_opponent_found = ForceRestart::ShowOpponentNotFoundPopup;
  routes.on_menu_ready = [] {  // the sign for a lost link is on the menu's canvas
    if (auto recovery = PalvenorNetworkManager::instance->reConnectManager) recovery->AssignCanvas();
  };

  routes.prepare_match = [] {
    auto& link = *PalvGameWrapperApi::Instance;
    link.CreateGameClient();
    link.SetGoToInGame(false);
    link.SetPlayerJoinedGame(false);
    CricketingEvents::instance->hasRecievedMatchConformation = false;
    MainMenuToDevarurAduStaticUIBridge::QualitySettingBone(2);
  };
  routes.set_match_context = [] { the_match() = running_match_context(); };
  routes.on_match_interface_created = [](Node& node) {
    if (auto interface = node.get<DevarurAduUIController>()) interface->SetUIReferences();
  };
  routes.load_match = [] { SceneLoader_1_2_M::instance->AsyncLoadNextScene(); };
  routes.find_opponent = [] {
    PalvenorNetworkManager::instance->shouldPlayerJoinLastGame = false;
    PalvenorNetworkManager::instance->StartZoneServer();
  };
  routes.show_match = [] { SceneLoader_1_2_M::instance->FinishSceneActivation(); };
  routes.uncover_match = LastScene::refresh;
  routes.on_match_abandoned = show_leaving_cost;
  routes.on_match_closed = [] {
    reconnect_manager().SetReconnectEnable(false, "GoToMainMenu");
    GameOver_C::hasPlayerWonMatch = false;
  };

  routes.on_game_resumed = PalvenorNotificationManager::HandleAnalyticsInitializedOnAppPause;
  routes.on_menu_resumed = [] {
    const auto& shown_character = InventoryCharacterController::instance;
    if (shown_character && !ForceRestart::isRestartPopupVisible()) shown_character->UpdateCharacterPosOnMaximiseGame();
  };
  return true;
}
static const bool registered = register_transitions();

}  // namespace game
