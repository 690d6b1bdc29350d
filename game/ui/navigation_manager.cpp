/*
 * Starts matches from the menu and records the way back, mostly through flags and scene modes that
 * other classes hold. StartMatchKrt resets the match flags, begins loading the next scene, shows
 * the loading view if asked, and schedules the activation of that scene. GoToMainMenu loads
 * nothing itself: it shifts the scene modes, which IsComingFromdevarurAduScene reads, and turns
 * reconnecting off. The loading view goes with the MatchMaking screen, so screen changes should
 * pass through SetCurrectScreen.
 */
#include "game/ui/navigation_manager.hpp"

#include "game/core/palvenor_utils.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/rules/game_level_data.hpp"
#include "game/net/backend/palvenor_network_manager.hpp"
#include "game/net/gameserver/palv_game_wrapper_api.hpp"
#include "game/player/player_data_info.hpp"
#include "game/start/palvenor_scene_manager.hpp"
#include "game/start/scene_loaders.hpp"

SCENE_FIELDS(NavigationManager, loadingView)

void NavigationManager::StartMatchKrt(bool showLoadingScreen) {
  auto facade = PalvGameWrapperApi::Instance;
  facade->CreateGameClient();
  PlayerDataInfo::isCommingFromInitScene = false;
  PlayerDataInfo::isPlayerComingFromGame = true;
  PlayerDataInfo::needToUpdateDataFromGame = true;
  facade->SetGoToInGame(false);
  facade->SetPlayerJoinedGame(false);
  CricketingEvents::instance->hasRecievedMatchConformation = false;
  PalvenorSceneManager::previousSceneMode = MainMenu_Scene;
  PalvenorSceneManager::currentSceneMode = DevarurADU_Scene;
  SceneLoader_1_2_M::instance->AsyncLoadNextScene();
  if (showLoadingScreen) ShowLoadingScreen();
  if (GameLevelData::instance->CanPlayWithVirtualServer()) JoinZoneServer();
  // Loading and activation are separate steps: the load began above, and this delayed callback
  // asks for the activation, whether or not a zone server was joined.
  start(PalvenorUtils::DelayedCallback(3, [this] { FinishLoadingNextScene(); }));
}

void NavigationManager::FinishLoadingNextScene() {
  PalvenorUtils::Log("FinishLoadingNextScene");
  SceneLoader_1_2_M::instance->FinishSceneActivation();
}

void NavigationManager::JoinZoneServer() {
  PlayerDataInfo::IsGameShouldResume() = false;
  PalvenorNetworkManager::instance->shouldPlayerJoinLastGame = false;
  PalvenorNetworkManager::instance->StartZoneServer();
}

void NavigationManager::GoToMainMenu() {
  if (currentScreen == ScreenType::Dashboard) return;
  // Has to be copied before the next line overwrites it, or the scene just left would be lost.
  PalvenorSceneManager::previousSceneMode = PalvenorSceneManager::currentSceneMode;
  PalvenorSceneManager::currentSceneMode = MainMenu_Scene;
  PalvenorNetworkManager::instance->reConnectManager->SetReconnectEnable(false, "GoToMainMenu");
  PalvenorUtils::Log("GoToMainMenu");
  PlayerDataInfo::isCommingFromInitScene = false;
}

bool NavigationManager::IsComingFromdevarurAduScene() const {
  // After GoToMainMenu from DevarurADU_Scene the previous mode is that scene, so this is true.
  // StartMatchKrt sets the previous mode to MainMenu_Scene, which makes it false.
  return PalvenorSceneManager::previousSceneMode != Init_Scene &&
         PalvenorSceneManager::previousSceneMode != MainMenu_Scene;
}

void NavigationManager::ShowLoadingScreen() {
  SetCurrectScreen(ScreenType::MatchMaking);
  // Must follow SetCurrectScreen: if MatchMaking was already the current screen, that call has
  // just hidden the view.
  loadingView->activate(true);
}
void NavigationManager::ShowNomralLoadingScreen(bool isComingFromGameOver) {
  if (isComingFromGameOver) ShowLoadingScreen();
}
void NavigationManager::SetCurrectScreen(ScreenType screen) {
  previousScreen = currentScreen;
  currentScreen = screen;
  if (previousScreen == ScreenType::MatchMaking) loadingView->activate(false);
}
