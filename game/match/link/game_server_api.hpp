// PalvGameWrapperApi: the match's only interface to the game server, with both players and the state of the match.
// Practice games and matches against the virtual server send nothing through it. It outlives all scenes.
#pragma once
#include "game/core/event_bus.hpp"
#include "game/match/link/match_players.hpp"
#include "game/match/recovery/re_connect_manager.hpp"

namespace game {

class GameServerClient;

namespace Palvenor::GameServer {

class PalvGameWrapperApi : public Component {
 public:
  static Ref<PalvGameWrapperApi>& Instance;
  static bool& GoToIngame;  // the real match may replace the practice game

  std::string Ip;  // address of the game server
  int Port = 5000;
  PlayerIfnormation playerIfnormation;
  bool IsGameOver = false;  // the match has ended, or its link is closed for good: nothing more is sent
  bool IsGameStarted = false;
  bool LastTimeWasConnected = false;              // if false, the next frame with a link reports a reconnection
  bool waitingForDeliverySelectedForBot = false;  // a ball is ready, but the bot hasn't started to bowl it
  Ref<GameServerClient> gameserverClient;         // kept for a match and its rematches; null between matches

  // ---- start of a match, in this order
  void CreateGameClient();  // closes the previous one
  void AssignMatchInfo(const PlayerIfnormation& match);
  void AssignServerInformation(const std::string& ip, int port);
  void SetUserRids(const std::string& rid, const std::string& opponentRid);
  void FreshConnect();

  // ---- the link
  void JoinGame();
  void JoinOrLeave();
  void Reconnect();
  void Disconnect();
  bool is_server_unreachable() const;  // no answer, although this machine's network works
  bool is_offline() const;             // no answer, and this machine's network is down or was until just now
  bool has_server_ended() const;       // its machine refuses connections, so the server process has ended
  void ReConnectToGameServer();        // reconnects if the link is down during a match
  void ApplicationFocus(bool focus);
  Task<> GameOverDisconnect();  // ends the match and closes its link

  // ---- to the opponent. Sent only in real matches on the game server, and delivery isn't confirmed.
  bool CanSend() const;
  void SendReadyDelivery(const records::RequestReadyDelivery& ready);
  void SendReadyDeliverySpecial();  // resends the one that couldn't be sent
  void SendgameState(const records::RequestGameState& state);
  void SendDeliverySelected(const Texts& delivery);
  void SendShotSelected(const Texts& shot);
  void SendDeliveryOutCome(const Texts& outcome);
  void resend_ball_messages();    // resends this ball's messages after a lost link; duplicates don't count
  void SendOnMatchOverSpecial();  // asks the server who has won
  void SendBatsManUpdatePosition(const std::string& text);
  void RequestPlayerRematch();
  void RequestRematchConfomation();
  void RequestConnectRematch();
  void RequestRejectRematch();
  void SendChatMessage(const std::string& text);

  // ---- the players
  void SetIsPlayerIsMaster(bool master);
  void SetIsPlayerIsMasterOnRematch(bool master);
  bool GetIsPlayerIsMaster() const { return playerIfnormation.isItMaster; }
  bool GetIsOpponentBot() const { return playerIfnormation.IsOpponentBot; }
  const std::string& GetPlayerID() const { return playerIfnormation.userID; }
  const std::string& GetOpponentID() const { return playerIfnormation.opponentID; }

  // ---- state of the match
  void SetIsGameOver(bool over);
  bool GetIsGameOver() const;
  void SetIsgameStarted(bool started);
  bool GetIsGameStarted() const { return IsGameStarted; }
  static void SetGoToInGame(bool go) { GoToIngame = go; }
  static bool CanGoInGame() { return GoToIngame; }
  void ResetToDefgaultDataOnRematch();
  Ref<ReConnectManager> GetReconnectmanager() const;

  // ---- state that the client holds, with defaults if there is none
  void SetPlayerJoinedGame(bool joined);
  bool GetIsPlayerJoined() const;
  bool GetisPlayerJoined() const { return GetIsPlayerJoined(); }
  bool GetIsClientConnected() const;
  bool GetIsSelfDisconnected() const;
  bool GetIsUnableToConnect() const;
  void SetIsUnableToConnect(bool unable);
  bool GetisOpponentLeft() const;
  void SetIsMatchCompleted(bool completed);
  bool GetIsMatchCompleted() const;
  void SetIsIsReadyDeliverySent(bool sent);
  bool GetIsIsReadyDeliverySent() const;
  void SetIsIsPlayerLeftReadyDeliveryCouldNotSend(bool is_unsent);
  bool GetIsPlayerLeftReadyDeliveryCouldNotSend() const;
  void SetUserRemainingTime(std::int64_t seconds);  // how long the player may still be away
  void SetDefaultUserRemainingTime(std::int64_t seconds) { SetUserRemainingTime(seconds); }
  std::int64_t GetUserRemainingTime() const;
  void SetOpponentRemainingTime(std::int64_t seconds);
  std::int64_t GetOpponentRemainingTime() const;

  void created() override;
  void update() override;

  // ---- promised: the game itself calls none of these
  const std::string& GetMasterId() const { return playerIfnormation.MasterID; }
  const std::string& GetRoomId() const { return playerIfnormation.roomID; }
  void ChekIfOpponentLeftAndShowPopup();

  SCENE_CLASS(PalvGameWrapperApi)

 private:
  using Message = const records::MessageResponse&;
  bool get_client_flag(bool GameServerClient::* flag, bool default_value) const;
  void set_client_flag(bool GameServerClient::* flag, bool value);
  template <class Wire>
  void for_each_event(GameServerClient& client, Wire wire);
  void InitAllEvents();
  void RemoveAllEvents(GameServerClient& client);
  void close(const Ref<GameServerClient>& client);
  void check_link();
  void let_bot_bowl();
  void send_ball_message(int event, const Texts& texts);

  void OnClientConnected(bool ok, const std::string& text);
  bool needs_link() const;
  bool is_rematch_possible() const;
  void OnClientReConnected(bool ok, const std::string& text);
  void OnClientAutoDisConnected(bool, const std::string&);
  void OnClientSelfDisConnected(bool, const std::string&) {}
  void OnPlayerFirstTimeJoined(Message);
  void OnOpponentrFirstTimeJoined(Message);
  void OnPlayerJoined(Message answer);
  void OnOpponentJoined(Message);
  void OnPlayerLeft(bool disconnected, bool fromPause);
  void OnOpponentLeft(Message);
  void on_match_unknown();
  void OnMessageReceived(Message message);
  void OnReceivedBothReadyDelivery(Message message);
  void OnSentReadyDelivery(Message) {}
  void OnReceivedDeliveryOutCome(Message message);
  void OnShotSelected(Message message);
  void OnDeliverySelected(Message message);
  void OnMatchOver(Message message);
  void OnMatchOverSpecial(Message message);
  void OnReceivedChatMessage(const std::string& text);
  void OnSentGameState(Message) {}
  void OnUpdateOpponentTime(float seconds);
  void OnConnectRematch(Message);
  void OnConnectedRematch(Message message);
  void OnRematchConfomation(Message);
  void OnRejectRematchGame(Message);

  int match_number_ = 0;  // number of the match, so that its late clean-up leaves the next one alone
};

}  // namespace Palvenor::GameServer

using Palvenor::GameServer::PalvGameWrapperApi;

inline PalvGameWrapperApi& game_server() { return *PalvGameWrapperApi::Instance; }
inline bool is_against_bot() { return game_server().GetIsOpponentBot(); }

}  // namespace game
