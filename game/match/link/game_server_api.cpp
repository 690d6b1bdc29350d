/*
 * Stands between the match code and the GameServerClient of the current match, as one object that
 * survives scene changes. Match data and address are assigned first, then FreshConnect() starts
 * the link, and the connected event leads to the first join. Messages about a ball are also stored
 * in the match status of ReConnectManager, so they can be repeated after a lost link. What arrives
 * goes to CricketingEvents, or to the recovery code if it concerns the link or a player's absence.
 * The client can be absent before and after a match, and several flags exist both here and in it.
 */
#include "game/match/link/game_server_api.hpp"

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
#include "game/pitch/batting/batting_swipe_input_handler.hpp"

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
// A staging build talks to 5001 and any other build to 5000.
int build_port() { return ProjectSetting::CurrentProjectBranch == STAGING_BUILD ? staging_port : hub_port; }

CricketingEvents& cricketing_events() { return *CricketingEvents::instance; }
records::Bytes list_bytes(const Texts& texts) { return write_proto(records::MessageListOfString{texts}); }

void hide_popup(ReconnectPopupMode mode) {
  if (ReconnectPopup::Instance) ReconnectPopup::Instance->DisableReconnectPopupPublic(mode, false);
}
// Popup and batting buttons belong together: when the opponent is back, the popup goes and the
// buttons return. Either object may be missing, and then its half is skipped.
void stop_waiting_for_opponent() {
  hide_popup(ReconnectPopupMode::OPPONENT);
  if (const auto& input = BattingSwipeInputHandler::instance) input->restore_buttons();
}

}  // namespace

// The first instance wins. A later one, for example from a scene that is loaded again, destroys
// its own node and returns before it can replace Instance.
void PalvGameWrapperApi::created() {
  if (Instance) return node().destroy();
  Instance = this;
  node().keep_across_scenes();
}

Ref<ReConnectManager> PalvGameWrapperApi::GetReconnectmanager() const {
  auto manager = PalvenorNetworkManager::instance;
  return manager ? manager->reConnectManager : Ref<ReConnectManager>();
}

// ---- the client and its events

template <class Wire>
void PalvGameWrapperApi::for_each_event(GameServerClient& client, Wire wire) {
  using Facade = PalvGameWrapperApi;
  // This single table serves both subscribing and unsubscribing, so a pair added here is also
  // removed again. An event wired up elsewhere would miss the removal in close().
  wire(client.OnClientConnected, &Facade::OnClientConnected);
  wire(client.OnClientReConnected, &Facade::OnClientReConnected);
  wire(client.OnClientAutoDisConnected, &Facade::OnClientAutoDisConnected);
  wire(client.OnClientSelfDisConnected, &Facade::OnClientSelfDisConnected);
  wire(client.OnPlayerFirstTimeJoined, &Facade::OnPlayerFirstTimeJoined);
  wire(client.OnOpponentrFirstTimeJoined, &Facade::OnOpponentrFirstTimeJoined);
  wire(client.OnPlayerJoined, &Facade::OnPlayerJoined);
  wire(client.OnOpponentJoined, &Facade::OnOpponentJoined);
  wire(client.OnPlayerLeft, &Facade::OnPlayerLeft);
  wire(client.on_match_unknown, &Facade::on_match_unknown);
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
  for_each_event(*gameserverClient, [this](auto& event, auto handler) { event += {this, handler}; });
}
void PalvGameWrapperApi::RemoveAllEvents(GameServerClient& client) {
  for_each_event(client, [this](auto& event, auto handler) { event -= {this, handler}; });
}

// The old client goes first, so two clients never feed the same handlers. InitAllEvents() works on
// gameserverClient and therefore has to follow the assignment.
void PalvGameWrapperApi::CreateGameClient() {
  close(gameserverClient);
  gameserverClient = node().add<GameServerClient>();
  InitAllEvents();
}
// Handlers come off before remove(). Otherwise a disconnect event raised while the link closes
// could reach OnClientAutoDisConnected(), which would ask the dying client to reconnect.
void PalvGameWrapperApi::close(const Ref<GameServerClient>& client) {
  if (!client) return;
  RemoveAllEvents(*client);
  client->remove();  // closes its link
}

// ---- start of a match

void PalvGameWrapperApi::AssignMatchInfo(const PlayerIfnormation& match) {
  // Tells a GameOverDisconnect() that is still waiting that its match is no longer the current
  // one.
  ++match_number_;
  SetIsGameOver(false);
  playerIfnormation = match;
  // Without a client the data just stays in playerIfnormation, and FreshConnect() hands it to the
  // client it creates.
  if (gameserverClient) gameserverClient->SetMatchInfo(match, std::int64_t(PalvenorConfig::RECONNECT_TIMEOUT_OWN));
}

// The port argument is ignored. Port is set to 5000 in every build, while the client gets
// build_port(): on staging Port says 5000 and the client connects to 5001. Branches up to and
// including STAGING_BUILD, and setups with a named server, use the configured address instead of
// the one passed in.
void PalvGameWrapperApi::AssignServerInformation(const std::string& ip, int) {
  const bool uses_fixed_address = ProjectSetting::CurrentProjectBranch <= STAGING_BUILD || has_named_server();
  Ip = uses_fixed_address ? ProjectSetting::DevelopmentGameServer.Ip : ip;
  Port = hub_port;
  if (gameserverClient) gameserverClient->AssignIpInfo(Ip, build_port());
}

// The ids aren't kept here, so a call before the client exists has no effect, and FreshConnect()
// doesn't make up for it.
void PalvGameWrapperApi::SetUserRids(const std::string& rid, const std::string& opponentRid) {
  if (gameserverClient) gameserverClient->SetUserRids(rid, opponentRid);
}

// Expects AssignMatchInfo() and AssignServerInformation() to have run, since it reads
// playerIfnormation and Ip. Connecting comes last, after the client has its match data, address
// and fallback port.
void PalvGameWrapperApi::FreshConnect() {
  if (!gameserverClient) {
    CreateGameClient();
    SetIsGameOver(false);
    gameserverClient->SetMatchInfo(playerIfnormation, std::int64_t(PalvenorConfig::RECONNECT_TIMEOUT_OWN));
  }
  gameserverClient->AssignIpInfo(Ip, build_port());
  gameserverClient->fallback_port = ProjectSetting::InfoServer.port;
  LastTimeWasConnected = true;  // the first connection isn't a reconnection
  // A request left from an earlier match would make the bot bowl as soon as update() runs.
  waitingForDeliverySelectedForBot = false;
  gameserverClient->InitializeGameClientAndConnect();
}

// Setting the started flag is what brings update() to life. Only this first connection uses
// FirstTimeJoinAsync(); OnClientReConnected() uses JoinAsync() instead. A failed attempt changes
// nothing here.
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
  // Set before the attempt, so that check_link() reports the restored link to ReConnectManager
  // even if LastTimeWasConnected is still true.
  GetReconnectmanager()->_matchStatus->retryConnectToGameServer = true;
  Reconnect();
}
void PalvGameWrapperApi::ApplicationFocus(bool focus) {
  if (gameserverClient && IsGameStarted) gameserverClient->ApplicationFocus(focus);
}

Task<> PalvGameWrapperApi::GameOverDisconnect() {
  if (!gameserverClient) co_return;
  // Holds on to the client of this match. If gameserverClient is replaced during the first wait,
  // close() below still gets the old one and leaves the new one alone.
  const auto client = gameserverClient;
  // Remembered to detect a new match after the waits. If this is 4 and AssignMatchInfo() has since
  // made it 5, the reset at the end is skipped and the flags of match 5 survive.
  const int match = match_number_;
  SetIsGameOver(true);
  co_await delay(1ms);
  close(client);
  co_await delay(3s);
  if (!alive() || gameserverClient || match != match_number_) co_return;  // the next match has begun
  // Plain assignments are enough, because the check above has made sure that there is no client
  // with copies of these flags.
  IsGameStarted = LastTimeWasConnected = waitingForDeliverySelectedForBot = GoToIngame = IsGameOver = false;
}

// ---- to the opponent

bool PalvGameWrapperApi::CanSend() const {
  // A lobby game and a match on this phone have no opponent behind the server, so their messages
  // stop here. The same goes for the time before a match starter exists.
  return DevarurAduStarter::instance && !DevarurAduStarter::instance->playLobbyGame && !chosen_match().on_this_phone;
}

// The message is encoded once, and the same bytes go to the client and to the timeout watch. The
// watch starts only after a completed ball and outside a reconnection.
void PalvGameWrapperApi::SendReadyDelivery(const records::RequestReadyDelivery& ready) {
  if (!CanSend()) return;
  const auto bytes = write_proto(ready);
  if (gameserverClient) gameserverClient->SendReadyDeliveryMessage(bytes);
  auto recovery = GetReconnectmanager();
  if (recovery) recovery->_matchStatus->end_ball();
  if (recovery && !recovery->ReconnectHappening && recovery->IsGameCycleCompleted())
    recovery->WaitForBothReadyDeliveryTimeOut(GameEvents::READY_DELIVERY, bytes);
}

// Expects one of the three ball events: anything other than DELIVERY_SELECTED or SHOT_SELECTED
// goes out as an outcome.
void PalvGameWrapperApi::send_ball_message(int event, const Texts& texts) {
  if (auto recovery = GetReconnectmanager()) {
    // Stored before the client check, so a message written while there is no client can still be
    // repeated later. There is one entry for each event, and newer texts replace the older ones.
    recovery->_matchStatus->sent_messages[event] = texts;
    recovery->_matchStatus->has_left_match = false;
  }
  if (!gameserverClient) return;
  const auto send = event == GameEvents::DELIVERY_SELECTED ? &GameServerClient::SendDeliverySelected
                    : event == GameEvents::SHOT_SELECTED   ? &GameServerClient::SendShotSelect
                                                           : &GameServerClient::SendMessageDeliveryOutCome;
  (*gameserverClient.*send)(list_bytes(texts));
}
// If the link was down during the last ball, the server and the opponent still wait for its messages, even though the
// match is over here.
void PalvGameWrapperApi::resend_ball_messages() {
  const auto recovery = GetReconnectmanager();
  const bool was_over = GetIsGameOver();
  // Lets the client treat the match as running while the messages go out. With the match over here
  // but no result received, the flag becomes false for the loop and true again after it. With the
  // result received it stays true throughout.
  set_client_flag(&GameServerClient::IsGameOver, was_over && recovery->IsGameResultReceived());
  // send_ball_message() writes to the map that this loop walks. That works because every key is
  // already there, so nothing is inserted and each entry is only assigned to itself.
  for (auto& [event, texts] : recovery->_matchStatus->sent_messages) send_ball_message(event, texts);
  set_client_flag(&GameServerClient::IsGameOver, was_over);
}

// After the delivery this side waits for the opponent's shot, so a timeout watch starts. A bot
// sends no shot through the server, and during a reconnection or after a completed ball there is
// nothing to wait for.
void PalvGameWrapperApi::SendDeliverySelected(const Texts& delivery) {
  if (!CanSend()) return;
  send_ball_message(GameEvents::DELIVERY_SELECTED, delivery);
  auto recovery = GetReconnectmanager();
  if (!GetIsOpponentBot() && recovery && !recovery->ReconnectHappening && !recovery->IsDeliverySelectedSent() &&
      !recovery->IsGameCycleCompleted())
    recovery->WaitShotSelectedFromOpponentTimeOut(-1);
}

void PalvGameWrapperApi::SendShotSelected(const Texts& shot) {
  if (!CanSend()) return;
  send_ball_message(GameEvents::SHOT_SELECTED, shot);
  auto recovery = GetReconnectmanager();
  // The message has gone out by now; this only guards the bookkeeping. It happens once for each
  // ball and not during a reconnection.
  if (!recovery || recovery->ReconnectHappening || recovery->IsShotSelectedSent() || recovery->IsGameCycleCompleted())
    return;
  recovery->SetIsGameCycleCompleted(true);  // this side has sent all that the ball needs
  recovery->ShotSelectedSent(true);
}

// Repeats the last ready message. The explicit copy keeps the argument separate from the client's
// own field, which could change while the client sends.
void PalvGameWrapperApi::SendReadyDeliverySpecial() {
  if (CanSend() && gameserverClient)
    gameserverClient->SendReadyDeliveryMessage(records::Bytes(gameserverClient->lastReadyDeliveryMessage));
}
void PalvGameWrapperApi::SendgameState(const records::RequestGameState& state) {
  if (CanSend() && gameserverClient) gameserverClient->SendGameStateMessage(write_proto(state));
}
void PalvGameWrapperApi::SendDeliveryOutCome(const Texts& outcome) {
  if (CanSend()) send_ball_message(GameEvents::DELIVERY_OUTCOME, outcome);
}
// The event id is the whole message, so the list is empty. It needs only a client and doesn't
// depend on CanSend().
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
  // The client has its own copy of this flag, and both have to change together.
  playerIfnormation.isItMaster = master;
  set_client_flag(&GameServerClient::IsMaster, master);
}
// Derives the master's id from this side's role, so both phones agree. With players 3 and 7 and 7
// as master, phone 3 passes false and takes the opponent's id, 7, while phone 7 passes true and
// takes its own, also 7.
void PalvGameWrapperApi::SetIsPlayerIsMasterOnRematch(bool master) {
  SetIsPlayerIsMaster(master);
  playerIfnormation.MasterID = master ? GetPlayerID() : GetOpponentID();
  if (gameserverClient) gameserverClient->MasterId = playerIfnormation.MasterID;
}
void PalvGameWrapperApi::SetIsGameOver(bool over) {
  IsGameOver = over;
  set_client_flag(&GameServerClient::IsGameOver, over);
}
// The client's copy has priority, and the field counts only when there is no client. The two can
// differ for a moment while resend_ball_messages() runs.
bool PalvGameWrapperApi::GetIsGameOver() const { return get_client_flag(&GameServerClient::IsGameOver, IsGameOver); }
void PalvGameWrapperApi::SetIsgameStarted(bool started) {
  IsGameStarted = started;
  set_client_flag(&GameServerClient::IsGameStarted, started);
}
// A rematch starts from the flags alone: the client, its link and the player data stay as they
// are.
void PalvGameWrapperApi::ResetToDefgaultDataOnRematch() {
  SetIsGameOver(false);
  SetIsgameStarted(true);
}

void PalvGameWrapperApi::SetUserRemainingTime(std::int64_t seconds) {
  if (gameserverClient) gameserverClient->SetUserRemainingTime(seconds);
}
// Without a client no time has been used yet, so the full allowance is returned. The opponent's
// time works the same way with its own constant.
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

bool PalvGameWrapperApi::get_client_flag(bool GameServerClient::* flag, bool default_value) const {
  // The default is the answer for a missing client, so each getter picks the value that is right
  // for that state.
  return gameserverClient ? (*gameserverClient).*flag : default_value;
}
void PalvGameWrapperApi::set_client_flag(bool GameServerClient::* flag, bool value) {
  // A value set without a client is dropped, not kept for the next one.
  if (gameserverClient) (*gameserverClient).*flag = value;
}
void PalvGameWrapperApi::SetPlayerJoinedGame(bool joined) { set_client_flag(&GameServerClient::isJoin, joined); }
bool PalvGameWrapperApi::GetIsPlayerJoined() const { return get_client_flag(&GameServerClient::isJoin, false); }
bool PalvGameWrapperApi::GetIsClientConnected() const {
  return get_client_flag(&GameServerClient::IsClientConnected, false);
}
// Defaults to true: a missing client counts as a wanted disconnection, so check_link() doesn't
// report a failed reconnection for it.
bool PalvGameWrapperApi::GetIsSelfDisconnected() const {
  return get_client_flag(&GameServerClient::isSelfDisConnected, true);
}
bool PalvGameWrapperApi::GetIsUnableToConnect() const {
  return get_client_flag(&GameServerClient::IsUnableToConnect, false);
}
void PalvGameWrapperApi::SetIsUnableToConnect(bool unable) {
  set_client_flag(&GameServerClient::IsUnableToConnect, unable);
}
bool PalvGameWrapperApi::GetisOpponentLeft() const { return get_client_flag(&GameServerClient::isOpponetLeft, false); }
void PalvGameWrapperApi::SetIsMatchCompleted(bool completed) {
  if (gameserverClient) SetIsGameOver(completed);
}
// No client means that the match is completed, unlike GetIsGameOver(), which falls back to the
// stored field.
bool PalvGameWrapperApi::GetIsMatchCompleted() const { return !gameserverClient || gameserverClient->MatchCompleted(); }
void PalvGameWrapperApi::SetIsIsReadyDeliverySent(bool sent) {
  set_client_flag(&GameServerClient::IsReadyDeliverySent, sent);
}
bool PalvGameWrapperApi::GetIsIsReadyDeliverySent() const {
  return get_client_flag(&GameServerClient::IsReadyDeliverySent, false);
}
void PalvGameWrapperApi::SetIsIsPlayerLeftReadyDeliveryCouldNotSend(bool is_unsent) {
  set_client_flag(&GameServerClient::PlayerLeftReadyDeliveryCouldNotSend, is_unsent);
}
bool PalvGameWrapperApi::GetIsPlayerLeftReadyDeliveryCouldNotSend() const {
  return get_client_flag(&GameServerClient::PlayerLeftReadyDeliveryCouldNotSend, false);
}

// ---- each frame

void PalvGameWrapperApi::update() {
  // Nothing to watch until the first connection has succeeded, and nothing after
  // GameOverDisconnect() has cleared the flag.
  if (!IsGameStarted) return;
  check_link();
  let_bot_bowl();
}

void PalvGameWrapperApi::check_link() {
  auto recovery = GetReconnectmanager();
  if (!recovery) return;
  if (GetIsClientConnected()) {
    // The normal frame ends here. The code below runs once when the link is back, either after a
    // requested retry or after LastTimeWasConnected was cleared.
    if (!recovery->_matchStatus->retryConnectToGameServer && LastTimeWasConnected) return;
    LastTimeWasConnected = true;
    recovery->OnRetryConnectedGameServer();
    // Cleared only after the callback, which can therefore still see that a retry was requested. A
    // new request made inside the callback would be wiped here.
    recovery->_matchStatus->retryConnectToGameServer = false;
  } else if (!GetIsSelfDisconnected() && GetIsUnableToConnect()) {
    // Cleared first, so one failed attempt gives one report and the next attempt can raise the
    // flag again.
    SetIsUnableToConnect(false);
    recovery->OnUnableRetryConnectedGameServer();
  }
}

// The request stays pending until the player is batting and no reconnection is running, so a
// delivery can't get lost in between. It is checked again in each frame.
void PalvGameWrapperApi::let_bot_bowl() {
  if (!waitingForDeliverySelectedForBot || !GetIsOpponentBot()) return;
  auto match = DevarurAduStarter::instance;
  if (!match || match->playLobbyGame || !match->IsPlayerBatting()) return;
  if (auto recovery = GetReconnectmanager(); recovery && recovery->ReconnectHappening) return;
  // Reset before the bot bowls, so one request gives exactly one delivery.
  waitingForDeliverySelectedForBot = false;
  cricketing_events().SendBotMessageDeliverySelected();
}

// ---- players leave and return

bool PalvGameWrapperApi::needs_link() const { return gameserverClient && (!GetIsGameOver() || is_rematch_possible()); }
// Needs an existing client, which needs_link() checks first. Besides an agreed rematch, a player
// on the game over page against a human counts too, since either side may still ask for one.
bool PalvGameWrapperApi::is_rematch_possible() const {
  const auto recovery = GetReconnectmanager();
  return gameserverClient->rematch_agreed || (recovery && recovery->isPlayerinGameOverPage() && !GetIsOpponentBot());
}
void PalvGameWrapperApi::OnClientReConnected(bool ok, const std::string&) {
  if (!needs_link()) return;
  // A new connection alone doesn't put the player back in the match; the server has to get a join
  // again.
  if (ok) gameserverClient->JoinAsync(false);
  else if (GetIsGameOver()) gameserverClient->ReconnectServer();  // during a match, ReConnectManager retries
}
// After the end of a match without a possible rematch the link is left down.
void PalvGameWrapperApi::OnClientAutoDisConnected(bool, const std::string&) {
  if (needs_link()) gameserverClient->ReconnectServer();
}
void PalvGameWrapperApi::OnPlayerFirstTimeJoined(Message) { hide_popup(ReconnectPopupMode::USER); }
void PalvGameWrapperApi::OnOpponentrFirstTimeJoined(Message message) {
  OnOpponentJoined(message);  // the opponent may have restarted the game during the match
}

// Also runs after each reconnection, so it brings everything up to date that may have changed
// meanwhile: the opponent's presence, the popups, an unsent ready message and an open rematch
// request. If the answer can't be decoded, only the opponent's part is skipped.
void PalvGameWrapperApi::OnPlayerJoined(Message answer) {
  SetPlayerJoinedGame(true);
  const auto join_response = records::read_proto<records::ResponseJoinGame>(answer.MessageByte);
  if (join_response && !GetIsOpponentBot()) {
    // The answer tells whether the opponent is there, the flag whether they are gone, hence the
    // negation. It also corrects the flag if the opponent came or went while this side was
    // offline.
    set_client_flag(&GameServerClient::isOpponetLeft, !join_response->OpponentCame);
    if (join_response->OpponentCame) stop_waiting_for_opponent();
    else GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
  }
  hide_popup(ReconnectPopupMode::USER);
  GetReconnectmanager()->CheckShouldSendReadyDeliveryAgaian();
  // A rematch request made while the link was down may not have arrived, so it is sent again once
  // the player is back.
  if (GetIsGameOver() && RematchManager_M::instance) RematchManager_M::instance->resend_request();
}

void PalvGameWrapperApi::OnOpponentJoined(Message) {
  set_client_flag(&GameServerClient::isOpponetLeft, false);
  stop_waiting_for_opponent();
}

void PalvGameWrapperApi::OnPlayerLeft(bool disconnected, bool) {
  SetPlayerJoinedGame(false);
  if (GameCycleTimer::instance) GameCycleTimer::instance->ProcessPauseGameCycle();
  // The joined flag and the timer are handled in any case, but the popup makes sense only during a
  // running match.
  if (!IsGameStarted || GetIsGameOver()) return;
  if (auto recovery = GetReconnectmanager())
    recovery->ShowRetryReconnectPopupOnGameCycleComplete(disconnected ? USER_DISCONNECTED : USER_TRYING_TO_RECONNCT);
}

void PalvGameWrapperApi::on_match_unknown() {
  if (auto recovery = GetReconnectmanager()) recovery->cancel_match();
}

// The server can't be reached although this machine's network works. It isn't the player's fault, and waiting is
// useless.
bool PalvGameWrapperApi::is_server_unreachable() const {
  return gameserverClient && gameserverClient->is_server_unreachable;
}
bool PalvGameWrapperApi::is_offline() const { return gameserverClient && gameserverClient->is_offline; }
// A firewall that was switched on during the match refuses too, but the server behind it still names a winner.
bool PalvGameWrapperApi::has_server_ended() const {
  // A short refusal may just be a restart of the server, so only one of more than 5 seconds
  // counts. If the refusals began at 100 s, the answer is still false at 105 s and becomes true
  // right after it. A link that broke beforehand rules this out altogether.
  constexpr RealTime restart_time = 5s;
  return gameserverClient && gameserverClient->refused_since && !gameserverClient->was_link_broken &&
         now().real - *gameserverClient->refused_since > restart_time;
}

void PalvGameWrapperApi::OnOpponentLeft(Message) {
  // While this side isn't joined, its own popup matters more, and the answer to its next join
  // reports the opponent's presence anyway.
  if (!GetIsPlayerJoined() || GetIsGameOver()) return;
  set_client_flag(&GameServerClient::isOpponetLeft, true);
  GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
}

// Brings the popup back from the stored flag, for callers that get no new event from the server.
void PalvGameWrapperApi::ChekIfOpponentLeftAndShowPopup() {
  if (!GetIsOpponentBot() && GetisOpponentLeft() && !GetIsGameOver())
    GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
}

void PalvGameWrapperApi::OnUpdateOpponentTime(float seconds) {
  if (auto recovery = GetReconnectmanager()) recovery->UpdateOpponentTime(seconds);
}

// ---- from the game server, validated by from_game_server.cpp

void PalvGameWrapperApi::OnReceivedBothReadyDelivery(Message message) {
  // An empty result from the converter means that the message is unusable, and then the game hears
  // nothing of it. The handlers below follow the same pattern.
  if (auto score = both_ready_from(message)) cricketing_events().OnReceivedBothReadyDelivery(*score);
}
void PalvGameWrapperApi::OnDeliverySelected(Message message) {
  if (auto delivery = delivery_from(message)) cricketing_events().OnDeliverySelected(*delivery);
}
void PalvGameWrapperApi::OnShotSelected(Message message) {
  if (auto shot = shot_from(message)) cricketing_events().OnShotSelected(*shot);
}
void PalvGameWrapperApi::OnReceivedDeliveryOutCome(Message message) {
  if (auto outcome = outcome_from(message)) cricketing_events().OnreceivedDeliveryOutcome(*outcome);
}
void PalvGameWrapperApi::OnMessageReceived(Message message) {
  // This general channel carries several kinds of events, but only the batsman's position, sent by
  // SendBatsManUpdatePosition() on the other side, is of use here.
  if (!message.Status || message.EventId != GameEvents::UPDATE_POSITION) return;
  if (auto position = position_from(message)) cricketing_events().OnUpdateOpponentbatsmanPosition(*position);
}
void PalvGameWrapperApi::OnMatchOver(Message message) {
  if (auto result = result_from(message)) cricketing_events().OnRecivegameResult(*result);
}
// Uses the same converter as OnMatchOver(); only the event differs, so the game can treat this
// ending in its own way.
void PalvGameWrapperApi::OnMatchOverSpecial(Message message) {
  if (auto result = result_from(message)) cricketing_events().OnReceivedSpecialGameResult(*result);
}
void PalvGameWrapperApi::OnReceivedChatMessage(const std::string& text) {
  cricketing_events().OnReceivedEmojiChat(text);
}

// The arrival of the event is the whole information, so the message itself is ignored here and in
// the next handler.
void PalvGameWrapperApi::OnRematchConfomation(Message) { cricketing_events().OnRematchConformation(); }
void PalvGameWrapperApi::OnConnectRematch(Message) { cricketing_events().OnConnectToRematchServer(); }
void PalvGameWrapperApi::OnConnectedRematch(Message message) {
  cricketing_events().OnConnectedRematchServer(texts_from(message));
}
void PalvGameWrapperApi::OnRejectRematchGame(Message) {
  // It ends the link, and without that a running match would never end.
  const auto recovery = GetReconnectmanager();
  // Either sign of the end is enough: the result may already have been received while the game
  // over flag isn't set yet.
  if (GetIsGameOver() || (recovery && recovery->IsGameResultReceived())) cricketing_events().OnRejectMatch();
}

SCRIPT_CALLS(PalvGameWrapperApi, &PalvGameWrapperApi::GetIsOpponentBot, &PalvGameWrapperApi::GetIsPlayerIsMaster,
             &PalvGameWrapperApi::GetIsPlayerJoined, &PalvGameWrapperApi::GetUserRemainingTime,
             &PalvGameWrapperApi::GetOpponentRemainingTime, &PalvGameWrapperApi::IsGameStarted,
             &PalvGameWrapperApi::GoToIngame)

}  // namespace Palvenor::GameServer

}  // namespace game
