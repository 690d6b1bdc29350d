#include "game/net/gameserver/palv_game_wrapper_api.hpp"

#include "engine/script/calls.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/devarur_adu_starter.hpp"
#include "game/net/backend/palvenor_network_manager.hpp"

SCENE_FIELDS(PalvGameWrapperApi)

namespace Palvenor::GameServer {

void PalvGameWrapperApi::created() {
  if (Instance) return node().destroy();
  Instance = this;
  node().keep();
}

void PalvGameWrapperApi::CreateGameClient() {}

void PalvGameWrapperApi::AssignMatchInfo(const PlayerIfnormation& match) {
  SetIsGameOver(false);
  playerIfnormation = match;
}

void PalvGameWrapperApi::GameOverDisconnect() {}  // without a client there is nothing to end

bool PalvGameWrapperApi::CanSend() const {
  return DevarurAduStarter::instance && !DevarurAduStarter::instance->playLobbyGame &&
         !PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER;
}

float PalvGameWrapperApi::GetOpponentRemainingTime() const { return PalvenorConfig::RECONNECT_TIMEOUT_OPPONENT; }

Ref<ReConnectManager> PalvGameWrapperApi::GetReconnectmanager() const {
  auto manager = PalvenorNetworkManager::instance;
  return manager ? manager->reConnectManager : Ref<ReConnectManager>();
}

void PalvGameWrapperApi::update() {
  if (!IsGameStarted || !waitingForDeliverySelectedForBot || !GetIsOpponentBot()) return;
  auto match = DevarurAduStarter::instance;
  if (!match || match->playLobbyGame || !match->IsPlayerBatting()) return;
  if (auto links = GetReconnectmanager(); links && links->ReconnectHappening) return;
  waitingForDeliverySelectedForBot = false;
  CricketingEvents::instance->SendBotMessageDeliverySelected();
}

SCRIPT_CALLS(PalvGameWrapperApi, &PalvGameWrapperApi::GetIsOpponentBot, &PalvGameWrapperApi::GetIsPlayerIsMaster,
             &PalvGameWrapperApi::IsGameStarted, &PalvGameWrapperApi::GoToIngame)

}  // namespace Palvenor::GameServer
