#include "game/match/link/game_server_door.hpp"

#include "engine/script/calls.hpp"
#include "game/club/servers/local_server.hpp"
#include "game/club/servers/project_setting.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/game_constants.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/link/from_game_server.hpp"
#include "game/match/link/game_server_client.hpp"
#include "game/match/link/rematch_manager_m.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/recovery/game_cycle_timer.hpp"
#include "game/match/recovery/reconnect_popup.hpp"

namespace game {

namespace Palvenor::GameServer {
Ref<PalvGameWrapperApi>& PalvGameWrapperApi::Instance = initially();
bool& PalvGameWrapperApi::GoToIngame = initially(false);
}  // namespace Palvenor::GameServer

SCENE_FIELDS(PalvGameWrapperApi)

namespace Palvenor::GameServer {

using records::GameEvents, records::write_proto;

namespace {

constexpr int hub_port = 5000, staging_port = 5001;
int port_of_this_build() { return ProjectSetting::CurrentProjectBranch == STAGING_BUILD ? staging_port : hub_port; }

CricketingEvents& match_bridge() { return *CricketingEvents::instance; }
records::Bytes list_of(const Texts& texts) { return write_proto(records::MessageListOfString{texts}); }

void hide_popup(ReconnectPopupMode whose) {
  if (ReconnectPopup::Instance) ReconnectPopup::Instance->DisableReconnectPopupPublic(whose, false);
}

}  // namespace

void PalvGameWrapperApi::created() {
  if (Instance) return node().destroy();
  Instance = this;
  node().keep();
}

Ref<ReConnectManager> PalvGameWrapperApi::GetReconnectmanager() const {
  auto manager = PalvenorNetworkManager::instance;
  return manager ? manager->reConnectManager : Ref<ReConnectManager>();
}

// ---- the client and its events

template <class Wire>
void PalvGameWrapperApi::each_event(GameServerClient& client, Wire wire) {
  using Facade = PalvGameWrapperApi;
  wire(client.OnClientConnected, &Facade::OnClientConnected);
  wire(client.OnClientReConnected, &Facade::OnClientReConnected);
  wire(client.OnClientAutoDisConnected, &Facade::OnClientAutoDisConnected);
  wire(client.OnClientSelfDisConnected, &Facade::OnClientSelfDisConnected);
  wire(client.OnPlayerFirstTimeJoined, &Facade::OnPlayerFirstTimeJoined);
  wire(client.OnOpponentrFirstTimeJoined, &Facade::OnOpponentrFirstTimeJoined);
  wire(client.OnPlayerJoined, &Facade::OnPlayerJoined);
  wire(client.OnOpponentJoined, &Facade::OnOpponentJoined);
  wire(client.OnPlayerLeft, &Facade::OnPlayerLeft);
  wire(client.match_is_gone, &Facade::match_is_gone);
  wire(client.OnOpponentLeft, &Facade::OnOpponentLeft);
  wire(client.OnMessageReceived, &Facade::OnMessageReceived);
  wire(client.OnReceivedBothReadyDelivery, &Facade::OnReceivedBothReadyDelivery);
  wire(client.OnSentReadyDelivery, &Facade::OnSentReadyDelivery);
  wire(client.OnReceivedDeliveryOutCome, &Facade::OnReceivedDeliveryOutCome);
  wire(client.OnShotSelected, &Facade::OnShotSelected);
  wire(client.OnDeliverySelected, &Facade::OnDeliverySelected);
  wire(client.OnMatchOver, &Facade::OnMatchOver);
  wire(client.OnMatchOverSpecial, &Facade::OnMatchOverSpecial);
  wire(client.OnReceivedChatMessage, &Facade::OnReceivedChatMessage);
  wire(client.OnSentGameState, &Facade::OnSentGameState);
  wire(client.OnUpdateOpponentTime, &Facade::OnUpdateOpponentTime);
  wire(client.OnConnectRematch, &Facade::OnConnectRematch);
  wire(client.OnConnectedRematch, &Facade::OnConnectedRematch);
  wire(client.OnRematchConfomation, &Facade::OnRematchConfomation);
  wire(client.OnRejectRematchGame, &Facade::OnRejectRematchGame);
}
void PalvGameWrapperApi::InitAllEvents() {
  each_event(*gameserverClient, [this](auto& event, auto handler) { event += {this, handler}; });
}
void PalvGameWrapperApi::RemoveAllEvents(GameServerClient& client) {
  each_event(client, [this](auto& event, auto handler) { event -= {this, handler}; });
}

void PalvGameWrapperApi::CreateGameClient() {
  close(gameserverClient);
  gameserverClient = node().add<GameServerClient>();
  InitAllEvents();
}
void PalvGameWrapperApi::close(const Ref<GameServerClient>& client) {
  if (!client) return;
  RemoveAllEvents(*client);
  client->remove();  // closes its link
}

// ---- start of a match

void PalvGameWrapperApi::AssignMatchInfo(const PlayerIfnormation& match) {
  ++match_;
  SetIsGameOver(false);
  playerIfnormation = match;
  if (gameserverClient) gameserverClient->SetMatchInfo(match, std::int64_t(PalvenorConfig::RECONNECT_TIMEOUT_OWN));
}

void PalvGameWrapperApi::AssignServerInformation(const std::string& ip, int) {
  const bool fixed = ProjectSetting::CurrentProjectBranch <= STAGING_BUILD || server_is_named();
  Ip = fixed ? ProjectSetting::DevelopmentGameServer.Ip : ip;
  Port = hub_port;
  if (gameserverClient) gameserverClient->AssignIpInfo(Ip, port_of_this_build());
}

void PalvGameWrapperApi::SetUserRids(const std::string& rid, const std::string& opponentRid) {
  if (gameserverClient) gameserverClient->SetUserRids(rid, opponentRid);
}

void PalvGameWrapperApi::FreshConnect() {
  if (!gameserverClient) {
    CreateGameClient();
    SetIsGameOver(false);
    gameserverClient->SetMatchInfo(playerIfnormation, std::int64_t(PalvenorConfig::RECONNECT_TIMEOUT_OWN));
  }
  gameserverClient->AssignIpInfo(Ip, port_of_this_build());
  gameserverClient->other_port = ProjectSetting::InfoServer.port;
  LastTimeWasConnected = true;  // the first connection isn't a reconnection
  waitingForDeliverySelectedForBot = false;
  gameserverClient->InitializeGameClientAndConnect();
}

void PalvGameWrapperApi::OnClientConnected(bool ok, const std::string&) {
  if (!ok || !gameserverClient) return;
  SetIsgameStarted(true);
  gameserverClient->FirstTimeJoinAsync();
}

// ---- the link

void PalvGameWrapperApi::JoinGame() {
  if (gameserverClient) gameserverClient->JoinAsync(false);
}
void PalvGameWrapperApi::JoinOrLeave() {
  if (gameserverClient) gameserverClient->JoinOrLeaveAsync(false);
}
void PalvGameWrapperApi::Reconnect() {
  if (gameserverClient) gameserverClient->ReconnectServer();
}
void PalvGameWrapperApi::Disconnect() {
  if (gameserverClient) gameserverClient->DisconnectServer();
}
void PalvGameWrapperApi::ReConnectToGameServer() {
  if (!gameserverClient || !gameserverClient->IsGameStarted || IsGameOver || GetIsClientConnected()) return;
  GetReconnectmanager()->_matchStatus->retryConnectToGameServer = true;
  Reconnect();
}
void PalvGameWrapperApi::ApplicationFocus(bool focus) {
  if (gameserverClient && IsGameStarted) gameserverClient->ApplicationFocus(focus);
}

Task<> PalvGameWrapperApi::GameOverDisconnect() {
  if (!gameserverClient) co_return;
  const auto client = gameserverClient;
  const int match = match_;
  SetIsGameOver(true);
  co_await delay(1ms);
  close(client);
  co_await delay(3s);
  if (!alive() || gameserverClient || match != match_) co_return;  // the next match has begun
  IsGameStarted = LastTimeWasConnected = waitingForDeliverySelectedForBot = GoToIngame = IsGameOver = false;
}

// ---- to the opponent

bool PalvGameWrapperApi::CanSend() const {
  return DevarurAduStarter::instance && !DevarurAduStarter::instance->playLobbyGame && !chosen_match().on_this_phone;
}

void PalvGameWrapperApi::SendReadyDelivery(const records::RequestReadyDelivery& ready) {
  if (!CanSend()) return;
  const auto bytes = write_proto(ready);
  if (gameserverClient) gameserverClient->SendReadyDeliveryMessage(bytes);
  auto links = GetReconnectmanager();
  if (links) links->_matchStatus->ball_is_over();
  if (links && !links->ReconnectHappening && links->IsGameCycleCompleted())
    links->WaitForBothReadyDeliveryTimeOut(GameEvents::READY_DELIVERY, bytes);
}

void PalvGameWrapperApi::say_in_ball(int event, const Texts& texts) {
  if (auto links = GetReconnectmanager()) {
    links->_matchStatus->said[event] = texts;
    links->_matchStatus->was_left = false;
  }
  if (!gameserverClient) return;
  const auto send = event == GameEvents::DELIVERY_SELECTED ? &GameServerClient::SendDeliverySelected
                    : event == GameEvents::SHOT_SELECTED   ? &GameServerClient::SendShotSelect
                                                           : &GameServerClient::SendMessageDeliveryOutCome;
  (*gameserverClient.*send)(list_of(texts));
}
// If the link was down during the last ball, the server and the opponent still wait for its messages, even though the
// match is over here.
void PalvGameWrapperApi::say_again() {
  const auto links = GetReconnectmanager();
  const bool over = GetIsGameOver();
  set(&GameServerClient::IsGameOver, over && links->IsGameResultReceived());
  for (auto& [event, texts] : links->_matchStatus->said) say_in_ball(event, texts);
  set(&GameServerClient::IsGameOver, over);
}

void PalvGameWrapperApi::SendDeliverySelected(const Texts& delivery) {
  if (!CanSend()) return;
  say_in_ball(GameEvents::DELIVERY_SELECTED, delivery);
  auto links = GetReconnectmanager();
  if (!GetIsOpponentBot() && links && !links->ReconnectHappening && !links->IsDeliverySelectedSent() &&
      !links->IsGameCycleCompleted())
    links->WaitShotSelectedFromOpponentTimeOut(-1);
}

void PalvGameWrapperApi::SendShotSelected(const Texts& shot) {
  if (!CanSend()) return;
  say_in_ball(GameEvents::SHOT_SELECTED, shot);
  auto links = GetReconnectmanager();
  if (!links || links->ReconnectHappening || links->IsShotSelectedSent() || links->IsGameCycleCompleted()) return;
  links->SetIsGameCycleCompleted(true);  // this side has sent all that the ball needs
  links->ShotSelectedSent(true);
}

void PalvGameWrapperApi::SendReadyDeliverySpecial() {
  if (CanSend() && gameserverClient)
    gameserverClient->SendReadyDeliveryMessage(records::Bytes(gameserverClient->lastReadyDeliveryMessage));
}
void PalvGameWrapperApi::SendgameState(const records::RequestGameState& state) {
  if (CanSend() && gameserverClient) gameserverClient->SendGameStateMessage(write_proto(state));
}
void PalvGameWrapperApi::SendDeliveryOutCome(const Texts& outcome) {
  if (CanSend()) say_in_ball(GameEvents::DELIVERY_OUTCOME, outcome);
}
void PalvGameWrapperApi::SendOnMatchOverSpecial() {
  if (gameserverClient) gameserverClient->SendMessageListOfString(GameEvents::MATCH_COMPLETE_SPECIAL, {});
}
void PalvGameWrapperApi::SendBatsManUpdatePosition(const std::string& text) {
  if (CanSend() && gameserverClient) gameserverClient->SendMessageString(GameEvents::UPDATE_POSITION, text);
}
void PalvGameWrapperApi::RequestPlayerRematch() {
  if (CanSend() && gameserverClient) gameserverClient->RequestPlayerRematch();
}
void PalvGameWrapperApi::RequestRematchConfomation() {
  if (CanSend() && gameserverClient) gameserverClient->RequestRematchConfomation();
}
void PalvGameWrapperApi::RequestConnectRematch() {
  if (CanSend() && gameserverClient) gameserverClient->RequestConnectRematch();
}
void PalvGameWrapperApi::RequestRejectRematch() {
  if (CanSend() && gameserverClient) gameserverClient->RequestRejectRematch();
}
void PalvGameWrapperApi::SendChatMessage(const std::string& text) {
  if (gameserverClient) gameserverClient->SendChatMessage(text);
}

// ---- state of the match

void PalvGameWrapperApi::SetIsPlayerIsMaster(bool master) {
  playerIfnormation.isItMaster = master;
  set(&GameServerClient::IsMaster, master);
}
void PalvGameWrapperApi::SetIsPlayerIsMasterOnRematch(bool master) {
  SetIsPlayerIsMaster(master);
  playerIfnormation.MasterID = master ? GetPlayerID() : GetOpponentID();
  if (gameserverClient) gameserverClient->MasterId = playerIfnormation.MasterID;
}
void PalvGameWrapperApi::SetIsGameOver(bool over) {
  IsGameOver = over;
  set(&GameServerClient::IsGameOver, over);
}
bool PalvGameWrapperApi::GetIsGameOver() const { return get(&GameServerClient::IsGameOver, IsGameOver); }
void PalvGameWrapperApi::SetIsgameStarted(bool started) {
  IsGameStarted = started;
  set(&GameServerClient::IsGameStarted, started);
}
void PalvGameWrapperApi::ResetToDefgaultDataOnRematch() {
  SetIsGameOver(false);
  SetIsgameStarted(true);
}

void PalvGameWrapperApi::SetUserRemainingTime(std::int64_t seconds) {
  if (gameserverClient) gameserverClient->SetUserRemainingTime(seconds);
}
std::int64_t PalvGameWrapperApi::GetUserRemainingTime() const {
  return gameserverClient ? gameserverClient->GetUserRemainingTime()
                          : std::int64_t(PalvenorConfig::RECONNECT_TIMEOUT_OWN);
}
void PalvGameWrapperApi::SetOpponentRemainingTime(std::int64_t seconds) {
  if (gameserverClient) gameserverClient->SetOpponentRemainingTime(seconds);
}
std::int64_t PalvGameWrapperApi::GetOpponentRemainingTime() const {
  return gameserverClient ? gameserverClient->GetOpponentRemainingTime()
                          : std::int64_t(PalvenorConfig::RECONNECT_TIMEOUT_OPPONENT);
}

// ---- state that the client holds

bool PalvGameWrapperApi::get(bool GameServerClient::* flag, bool without) const {
  return gameserverClient ? (*gameserverClient).*flag : without;
}
void PalvGameWrapperApi::set(bool GameServerClient::* flag, bool value) {
  if (gameserverClient) (*gameserverClient).*flag = value;
}
void PalvGameWrapperApi::SetPlayerJoinedGame(bool joined) { set(&GameServerClient::isJoin, joined); }
bool PalvGameWrapperApi::GetIsPlayerJoined() const { return get(&GameServerClient::isJoin, false); }
bool PalvGameWrapperApi::GetIsClientConnected() const { return get(&GameServerClient::IsClientConnected, false); }
bool PalvGameWrapperApi::GetIsSelfDisconnected() const { return get(&GameServerClient::isSelfDisConnected, true); }
bool PalvGameWrapperApi::GetIsUnableToConnect() const { return get(&GameServerClient::IsUnableToConnect, false); }
void PalvGameWrapperApi::SetIsUnableToConnect(bool unable) { set(&GameServerClient::IsUnableToConnect, unable); }
bool PalvGameWrapperApi::GetisOpponentLeft() const { return get(&GameServerClient::isOpponetLeft, false); }
void PalvGameWrapperApi::SetIsMatchCompleted(bool completed) { set(&GameServerClient::MatchCompleted, completed); }
bool PalvGameWrapperApi::GetIsMatchCompleted() const { return get(&GameServerClient::MatchCompleted, true); }
void PalvGameWrapperApi::SetIsIsReadyDeliverySent(bool sent) { set(&GameServerClient::IsReadyDeliverySent, sent); }
bool PalvGameWrapperApi::GetIsIsReadyDeliverySent() const { return get(&GameServerClient::IsReadyDeliverySent, false); }
void PalvGameWrapperApi::SetIsIsPlayerLeftReadyDeliveryCouldNotSend(bool kept) {
  set(&GameServerClient::PlayerLeftReadyDeliveryCouldNotSend, kept);
}
bool PalvGameWrapperApi::GetIsPlayerLeftReadyDeliveryCouldNotSend() const {
  return get(&GameServerClient::PlayerLeftReadyDeliveryCouldNotSend, false);
}

// ---- each frame

void PalvGameWrapperApi::update() {
  if (!IsGameStarted) return;
  watch_link();
  let_bot_bowl();
}

void PalvGameWrapperApi::watch_link() {
  auto links = GetReconnectmanager();
  if (!links) return;
  if (GetIsClientConnected()) {
    if (!links->_matchStatus->retryConnectToGameServer && LastTimeWasConnected) return;
    LastTimeWasConnected = true;
    links->OnRetryConnectedGameServer();
    links->_matchStatus->retryConnectToGameServer = false;
  } else if (!GetIsSelfDisconnected() && GetIsUnableToConnect()) {
    SetIsUnableToConnect(false);
    links->OnUnableRetryConnectedGameServer();
  }
}

void PalvGameWrapperApi::let_bot_bowl() {
  if (!waitingForDeliverySelectedForBot || !GetIsOpponentBot()) return;
  auto match = DevarurAduStarter::instance;
  if (!match || match->playLobbyGame || !match->IsPlayerBatting()) return;
  if (auto links = GetReconnectmanager(); links && links->ReconnectHappening) return;
  waitingForDeliverySelectedForBot = false;
  match_bridge().SendBotMessageDeliverySelected();
}

// ---- players leave and return

bool PalvGameWrapperApi::needs_link() const { return gameserverClient && (!GetIsGameOver() || rematch_is_possible()); }
bool PalvGameWrapperApi::rematch_is_possible() const {
  const auto links = GetReconnectmanager();
  return gameserverClient->rematch_agreed || (links && links->isPlayerinGameOverPage && !GetIsOpponentBot());
}
void PalvGameWrapperApi::OnClientReConnected(bool ok, const std::string&) {
  if (!needs_link()) return;
  if (ok) gameserverClient->JoinAsync(false);
  else if (GetIsGameOver()) gameserverClient->ReconnectServer();  // during a match, ReConnectManager retries
}
void PalvGameWrapperApi::OnClientAutoDisConnected(bool, const std::string&) {
  if (needs_link()) gameserverClient->ReconnectServer();
}
void PalvGameWrapperApi::OnPlayerFirstTimeJoined(Heard) { hide_popup(ReconnectPopupMode::USER); }
void PalvGameWrapperApi::OnOpponentrFirstTimeJoined(Heard heard) {
  OnOpponentJoined(heard);  // the opponent may have restarted the game during the match
}

void PalvGameWrapperApi::OnPlayerJoined(Heard answer) {
  SetPlayerJoinedGame(true);
  const auto room = records::read_proto<records::ResponseJoinGame>(answer.MessageByte);
  if (room && !GetIsOpponentBot()) {
    set(&GameServerClient::isOpponetLeft, !room->OpponentCame);
    if (room->OpponentCame) hide_popup(ReconnectPopupMode::OPPONENT);
    else GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
  }
  hide_popup(ReconnectPopupMode::USER);
  GetReconnectmanager()->CheckShouldSendReadyDeliveryAgaian();
  if (GetIsGameOver() && RematchManager_M::instance) RematchManager_M::instance->say_again();
}

void PalvGameWrapperApi::OnOpponentJoined(Heard) {
  set(&GameServerClient::isOpponetLeft, false);
  hide_popup(ReconnectPopupMode::OPPONENT);
}

void PalvGameWrapperApi::OnPlayerLeft(bool disconnected, bool) {
  SetPlayerJoinedGame(false);
  if (GameCycleTimer::instance) GameCycleTimer::instance->ProcessPauseGameCycle();
  if (!IsGameStarted || GetIsGameOver() || GetIsMatchCompleted()) return;
  if (auto links = GetReconnectmanager())
    links->ShowRetryReconnectPopupOnGameCycleComplete(disconnected ? USER_DISCONNECTED : USER_TRYING_TO_RECONNCT);
}

void PalvGameWrapperApi::match_is_gone() {
  if (auto links = GetReconnectmanager()) links->end_without_loser();
}

// The server can't be reached although this machine's network works. It isn't the player's fault, and waiting is
// useless.
bool PalvGameWrapperApi::server_is_gone() const { return gameserverClient && gameserverClient->unreachable; }
bool PalvGameWrapperApi::is_cut_off() const { return gameserverClient && gameserverClient->cut_off; }
// A firewall that was switched on during the match refuses too, but the server behind it still names a winner.
bool PalvGameWrapperApi::server_has_ended() const {
  constexpr Real restart_time = 5s;
  return gameserverClient && gameserverClient->refused_since && !gameserverClient->was_cut &&
         now().real - *gameserverClient->refused_since > restart_time;
}

void PalvGameWrapperApi::OnOpponentLeft(Heard) {
  if (!GetIsPlayerJoined() || GetIsGameOver() || GetIsMatchCompleted()) return;
  set(&GameServerClient::isOpponetLeft, true);
  GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
}

void PalvGameWrapperApi::ChekIfOpponentLeftAndShowPopup() {
  if (!GetIsOpponentBot() && GetisOpponentLeft() && !GetIsGameOver())
    GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
}

void PalvGameWrapperApi::OnUpdateOpponentTime(float seconds) {
  if (auto links = GetReconnectmanager()) links->UpdateOpponentTime(seconds);
}

// ---- from the game server, validated by from_game_server.cpp

void PalvGameWrapperApi::OnReceivedBothReadyDelivery(Heard message) {
  if (auto score = both_ready_from(message)) match_bridge().OnReceivedBothReadyDelivery(*score);
}
void PalvGameWrapperApi::OnDeliverySelected(Heard message) {
  if (auto delivery = delivery_from(message)) match_bridge().OnDeliverySelected(*delivery);
}
void PalvGameWrapperApi::OnShotSelected(Heard message) {
  if (auto shot = shot_from(message)) match_bridge().OnShotSelected(*shot);
}
void PalvGameWrapperApi::OnReceivedDeliveryOutCome(Heard message) {
  if (auto outcome = outcome_from(message)) match_bridge().OnreceivedDeliveryOutcome(*outcome);
}
void PalvGameWrapperApi::OnMessageReceived(Heard message) {
  if (!message.Status || message.EventId != GameEvents::UPDATE_POSITION) return;
  if (auto position = position_from(message)) match_bridge().OnUpdateOpponentbatsmanPosition(*position);
}
void PalvGameWrapperApi::OnMatchOver(Heard message) {
  if (auto result = result_from(message)) match_bridge().OnRecivegameResult(*result);
}
void PalvGameWrapperApi::OnMatchOverSpecial(Heard message) {
  if (auto result = result_from(message)) match_bridge().OnReceivedSpecialGameResult(*result);
}
void PalvGameWrapperApi::OnReceivedChatMessage(const std::string& text) { match_bridge().OnReceivedEmojiChat(text); }

void PalvGameWrapperApi::OnRematchConfomation(Heard) { match_bridge().OnRematchConformation(); }
void PalvGameWrapperApi::OnConnectRematch(Heard) { match_bridge().OnConnectToRematchServer(); }
void PalvGameWrapperApi::OnConnectedRematch(Heard message) {
  match_bridge().OnConnectedRematchServer(texts_from(message));
}
void PalvGameWrapperApi::OnRejectRematchGame(Heard) { match_bridge().OnRejectMatch(); }

SCRIPT_CALLS(PalvGameWrapperApi, &PalvGameWrapperApi::GetIsOpponentBot, &PalvGameWrapperApi::GetIsPlayerIsMaster,
             &PalvGameWrapperApi::GetIsPlayerJoined, &PalvGameWrapperApi::GetUserRemainingTime,
             &PalvGameWrapperApi::GetOpponentRemainingTime, &PalvGameWrapperApi::IsGameStarted,
             &PalvGameWrapperApi::GoToIngame)

}  // namespace Palvenor::GameServer

}  // namespace game
