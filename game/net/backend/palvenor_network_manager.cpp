#include "game/net/backend/palvenor_network_manager.hpp"

#include "engine/script/calls.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/match/rules/game_level_data.hpp"
#include "game/net/backend/bot_search.hpp"
#include "game/net/backend/palvenor_api_wrapper.hpp"
#include "game/net/backend/palvenor_new_zone_server.hpp"
#include "game/net/gameserver/palv_game_wrapper_api.hpp"
#include "game/net/gameserver/palvenor_virtual_server.hpp"
#include "game/player/palvenor_authentication.hpp"
#include "game/player/player_data_info.hpp"
#include "game/start/force_restart.hpp"
#include "game/start/palvenor_scene_manager.hpp"

SCENE_FIELDS(PalvenorNetworkManager, testLoginStructure, disableResume)
SCRIPT_CALLS(PalvenorNetworkManager, &PalvenorNetworkManager::isMaintainenceEnabled,
             &PalvenorNetworkManager::firstTimeMasterClientConnected, &PalvenorNetworkManager::IsApiServerConnected,
             &PalvenorNetworkManager::StartMasterServer, &PalvenorNetworkManager::StopMasterServer)

void PalvenorNetworkManager::created() {
  PalvenorUtils::RefreshPlayerData();
  if (instance) return node().destroy_now();
  instance = this;
  PlayerDataInfo::InitPlayer();
  node().keep();
  reconnect_flags_ = std::make_unique<ReConnectManager>();
  reConnectManager = reconnect_flags_.get();
}

// ---- the master server

void PalvenorNetworkManager::StartMasterServer() {
  PalvenorUtils::Log("PalvenorNetworkManager,StartMasterServer");
  if (PalvenorUtils::IsInternetAvailable()) {
    if (PalvenorApiWrapper::Instance) PalvenorApiWrapper::Instance->ConnecteToServer();
  } else if (PalvenorSceneManager::currentSceneMode != Init_Scene) {
    ForceRestart::ShowForceRestart("IsInternetAvailable");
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
void PalvenorNetworkManager::InitRestofTheServer() { InitZoneServer(); }
Task<> PalvenorNetworkManager::InitZoneServer() {
  if (co_await delay(1s, lifetime())) dzs = node().add<PalvenorNewZoneServer>();
}

// ---- matchmaking

void PalvenorNetworkManager::SendMessageToMatchMakingServer(int eventId, const records::Bytes& message) {
  if (dzs) dzs->SendMessageToServer(std::to_string(eventId), message);
}
void PalvenorNetworkManager::StopZoneServer() {
  if (dzs) dzs->StopServer();
}

void PalvenorNetworkManager::StartZoneServer() {
  PalvenorUtils::Log("PalvenorNetworkManagerStartZoneServer");
  canStartZoneServer = true;
}

void PalvenorNetworkManager::update() {
  if (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene || !canStartZoneServer) return;
  if (!PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER) {
    PalvenorUtils::Log("PalvenorNetworkManagerConnectToServer online");
    canStartZoneServer = false;
    BotSearch::begin();
  } else if (PalvenorVirtualServer::instance) {
    PalvenorUtils::Log("PalvenorNetworkManagerConnectVirtualServer ");
    canStartZoneServer = false;
    PalvenorVirtualServer::instance->ConnectVirtualServer();
  }
}

void PalvenorNetworkManager::ResetNetworkingInfo() {
  if (auto facade = PalvGameWrapperApi::Instance) {
    facade->SetIsgameStarted(false);
    facade->GameOverDisconnect();
  }
  StopZoneServer();
  reConnectManager->isPlayerinGameOverPage = false;
}

void PalvenorNetworkManager::ResetReconnectingEvent() {
  if (GameLevelData::instance && GameLevelData::instance->IsGameIsOnline()) reConnectManager->ReconnectHappened = false;
}
