#include "game/match/link/server_links.hpp"

#include "engine/script/calls.hpp"
#include "game/club/account/device_sign_in.hpp"
#include "game/club/account/friends.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/game_level_data.hpp"
#include "game/club/portrait/social_account.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/transitions.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/link/offline_server.hpp"
#include "game/match/search/opponent_search.hpp"

namespace game {

Ref<PalvenorNetworkManager>& PalvenorNetworkManager::instance = initially();
std::string& PalvenorNetworkManager::EncryptedIDZone = initially();
bool& PalvenorNetworkManager::isplayerInBackUpServerMode = initially(false);
bool& PalvenorNetworkManager::isCountryMode = chosen_match().wants_country_match;
bool& PalvenorNetworkManager::isMaintainenceEnabled = LinkState::uses_backup_servers;
bool& PalvenorNetworkManager::firstTimeMasterClientConnected = LinkState::has_master_link_opened;

SCENE_FIELDS(PalvenorNetworkManager, testLoginStructure, disableResume)
SCRIPT_CALLS(PalvenorNetworkManager, &PalvenorNetworkManager::isMaintainenceEnabled,
             &PalvenorNetworkManager::firstTimeMasterClientConnected, &PalvenorNetworkManager::IsApiServerConnected,
             &PalvenorNetworkManager::StartMasterServer, &PalvenorNetworkManager::StopMasterServer)

void PalvenorNetworkManager::created() {
  PalvenorUtils::RefreshPlayerData();
  if (instance) return node().destroy_now();
  instance = this;
  LinkState::developer_login = testLoginStructure;
  PlayerDataInfo::InitPlayer();
  node().keep_across_scenes();
  reconnect_manager_ = Held(new ReConnectManager);
  reConnectManager = reconnect_manager_.get();
}

// ---- the master server

void PalvenorNetworkManager::StartMasterServer() {
  PalvenorUtils::Log("PalvenorNetworkManager,StartMasterServer");
  if (PalvenorUtils::IsInternetAvailable()) {
    if (PalvenorApiWrapper::Instance) PalvenorApiWrapper::Instance->ConnecteToServer();
  } else if (PalvenorSceneManager::currentSceneMode != Init_Scene) {
    transitions().offer_restart("IsInternetAvailable");
    StopMasterServer();
  }
}
void PalvenorNetworkManager::StopMasterServer() {
  if (PalvenorApiWrapper::Instance) PalvenorApiWrapper::Instance->StopServer();
}
Task<> PalvenorNetworkManager::ReConnectMasterServer() {
  co_await delay(1ms);
  if (PalvenorApiWrapper::Instance) PalvenorApiWrapper::Instance->ReConnecteToServer();
}
bool PalvenorNetworkManager::IsApiServerConnected() const {
  return PalvenorApiWrapper::Instance && PalvenorApiWrapper::Instance->IsClientConnected();
}

void PalvenorNetworkManager::InitializeSigninInformnation() {
  Palvenor::PalvenorAuthentication::startupSignInIinformation.Init();
}
void PalvenorNetworkManager::Initialize() {
  InitializeSigninInformnation();
  if (Palvenor::PalvenorAuthentication::instance) Palvenor::PalvenorAuthentication::instance->HandleLogin();
}
void PalvenorNetworkManager::InitRestofTheServer() {
  InitReconnectManager();
  InitZoneServer();
}

// ---- matchmaking

void PalvenorNetworkManager::SendMessageToMatchMakingServer(int eventId, const records::Bytes& message) {
  if (dzs) dzs->SendMessageToServer(std::to_string(eventId), message);
}
void PalvenorNetworkManager::StopZoneServer() {
  if (dzs) dzs->StopServer();
}

Task<> PalvenorNetworkManager::StopGracefullyZoneServer() {
  co_await delay(5ms);
  StopZoneServer();
}

void PalvenorNetworkManager::InitReconnectManager() { reConnectManager->Init(); }

Task<> PalvenorNetworkManager::InitZoneServer() {
  co_await delay(1s);
  if (alive() && !dzs) dzs = node().add<PalvenorNewZoneServer>();
}

void PalvenorNetworkManager::StartZoneServer() {
  if (!PalvenorUtils::IsInternetAvailable() && !chosen_match().on_this_phone) {
    transitions().offer_restart("IsInternetAvailable");
    PalvenorUtils::Log("PalvenorNetworkManagerStartZoneServer else part");
    // The offer can't be seen in a match scene. There the search itself waits for the network, and reports if it stays
    // away.
    if (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene) return;
  }
  PalvenorUtils::Log("PalvenorNetworkManagerStartZoneServer");
  canStartZoneServer = true;
}

// The search for an opponent runs in the match scene only. A request from the menu waits for that scene.
void PalvenorNetworkManager::update() {
  if (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene) return;
  if (!chosen_match().on_this_phone) {
    if (dzs) dzs->CustomUpdate();
    if (!std::exchange(canStartZoneServer, false)) return;
    PalvenorUtils::Log("PalvenorNetworkManagerConnectToServer online");
    if (dzs) dzs->ConnectToServer();
  } else if (PalvenorVirtualServer::instance && std::exchange(canStartZoneServer, false)) {
    PalvenorUtils::Log("PalvenorNetworkManagerConnectVirtualServer ");
    PalvenorVirtualServer::instance->ConnectVirtualServer();
  }
}

// ---- after a match, and when the link to the game server breaks

void PalvenorNetworkManager::ResetNetworkingInfo() {
  if (auto facade = PalvGameWrapperApi::Instance) {
    facade->SetIsgameStarted(false);
    facade->GameOverDisconnect();
  }
  StopZoneServer();
  if (IsplayerIngameOverPage()) reConnectManager->end_match(MatchPhase::closed);
  if (dzs) dzs->ResetAllvariable();
  Friends::is_busy = false;
  FbManager_C::ResetOpponentFbProfilePicOnceMatchOver();
}

void PalvenorNetworkManager::ResetReconnectingEvent() {
  if (GameLevelData::instance && GameLevelData::instance->IsGameIsOnline()) reConnectManager->ReconnectHappened = false;
}

Task<> PalvenorNetworkManager::RetryConnectGameServer(bool, std::string) {
  co_await delay(2ms);
  if (auto facade = PalvGameWrapperApi::Instance) facade->ReConnectToGameServer();
}
Ref<Node> PalvenorNetworkManager::GetInstantiateObject(const Ref<Node>& item) { return copy(item); }
void PalvenorNetworkManager::DestryObject(const Ref<Node>& object) { object->destroy_now(); }

// ---- the player leaves the game and returns

static bool handles_leaving() {  // leaving has no effect before the menu
  return PalvenorSceneManager::currentSceneMode == MainMenu_Scene ||
         PalvenorSceneManager::currentSceneMode == DevarurADU_Scene;
}
void PalvenorNetworkManager::app_paused(bool paused) {
  if (!handles_leaving()) return;
  if (paused) reConnectManager->OnApplicationMinimize();
  else reConnectManager->OnApplicationMaximize();
}
void PalvenorNetworkManager::app_focused(bool focused) {
  if (!handles_leaving()) return;
  if (focused) reConnectManager->OnApplicationFocusMaximize();
  else reConnectManager->OnApplicationFocusMinimize();
}
void PalvenorNetworkManager::app_quitting() {
  PalvenorUtils::Log("PalvenorNetworkManager, On App Quit");
  if (auto facade = PalvGameWrapperApi::Instance) facade->GameOverDisconnect();
  StopZoneServer();
}

}  // namespace game
