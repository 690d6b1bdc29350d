// PalvGameWrapperApi: the match's only door to the game server: who plays whom, the match's flags, every message that
// is sent, and the way in for those that come. Matches against the virtual server and the practice game send nothing
// through it. It outlives all scenes; the client behind it lives as long as a match and its rematches.
#pragma once
#include "game/core/event_bus.hpp"
#include "game/match/link/who_plays.hpp"
#include "game/match/recovery/re_connect_manager.hpp"

namespace game {

class GameServerClient;

namespace Palvenor::GameServer {

class PalvGameWrapperApi : public Component {
 public:
  static Ref<PalvGameWrapperApi>& Instance;
  static bool& GoToIngame;  // the practice game may give way to the real match

  std::string Ip;  // of the game server
  int Port = 5000;
  PlayerIfnormation playerIfnormation;
  bool IsGameOver = false;
  bool IsGameStarted = false;
  bool LastTimeWasConnected = false;              // if not, the next frame with a link reports that it is back
  bool waitingForDeliverySelectedForBot = false;  // a ball is ready, and the bot has not begun to bowl it
  Ref<GameServerClient> gameserverClient;         // absent between matches

  // ---- a match begins, in this order
  void CreateGameClient();  // closes an old one
  void AssignMatchInfo(const PlayerIfnormation& match);
  void AssignServerInformation(const std::string& ip, int port);
  void SetUserRids(const std::string& rid, const std::string& opponentRid);
  void FreshConnect();

  // ---- its link
  void JoinGame();
  void JoinOrLeave();
  void Reconnect();
  void Disconnect();
  bool server_is_gone() const;    // by all that this machine can tell
  bool is_cut_off() const;        // there is no way to it
  bool server_has_ended() const;  // for certain
  void ReConnectToGameServer();   // if the link is down in the middle of a match
  void ApplicationFocus(bool focus);
  Task<> GameOverDisconnect();  // the match is over, and so is its link

  // ---- to the other side. Sent only in a real match against the game server; whether it arrives, nobody is told.
  bool CanSend() const;
  void SendReadyDelivery(const records::RequestReadyDelivery& ready);
  void SendReadyDeliverySpecial();  // the one that couldn't be sent
  void SendgameState(const records::RequestGameState& state);
  void SendDeliverySelected(const Texts& delivery);
  void SendShotSelected(const Texts& shot);
  void SendDeliveryOutCome(const Texts& outcome);
  void say_again();               // what he has said in this ball may be lost with his link; it counts only once
  void SendOnMatchOverSpecial();  // who has won?
  void SendBatsManUpdatePosition(const std::string& text);
  void RequestPlayerRematch();
  void RequestRematchConfomation();
  void RequestConnectRematch();
  void RequestRejectRematch();
  void SendChatMessage(const std::string& text);

  // ---- who plays whom
  void SetIsPlayerIsMaster(bool master);
  void SetIsPlayerIsMasterOnRematch(bool master);
  bool GetIsPlayerIsMaster() const { return playerIfnormation.isItMaster; }
  bool GetIsOpponentBot() const { return playerIfnormation.IsOpponentBot; }
  const std::string& GetPlayerID() const { return playerIfnormation.userID; }
  const std::string& GetOpponentID() const { return playerIfnormation.opponentID; }

  // ---- how it stands
  void SetIsGameOver(bool over);
  bool GetIsGameOver() const;
  void SetIsgameStarted(bool started);
  bool GetIsGameStarted() const { return IsGameStarted; }
  static void SetGoToInGame(bool go) { GoToIngame = go; }
  static bool CanGoInGame() { return GoToIngame; }
  void ResetToDefgaultDataOnRematch();
  Ref<ReConnectManager> GetReconnectmanager() const;

  // ---- what the client keeps, and the answers where there is none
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
  void SetIsIsPlayerLeftReadyDeliveryCouldNotSend(bool kept);
  bool GetIsPlayerLeftReadyDeliveryCouldNotSend() const;
  void SetUserRemainingTime(std::int64_t seconds);  // in which he may still be away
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
  using Heard = const records::MessageResponse&;
  bool get(bool GameServerClient::* flag, bool without) const;
  void set(bool GameServerClient::* flag, bool value);
  template <class Wire>
  void each_event(GameServerClient& client, Wire wire);
  void InitAllEvents();
  void RemoveAllEvents(GameServerClient& client);
  void close(const Ref<GameServerClient>& client);
  void watch_link();
  void let_bot_bowl();
  void say_in_ball(int event, const Texts& texts);

  void OnClientConnected(bool ok, const std::string& text);
  bool needs_link() const;
  bool rematch_is_possible() const;
  void OnClientReConnected(bool ok, const std::string& text);
  void OnClientAutoDisConnected(bool, const std::string&);
  void OnClientSelfDisConnected(bool, const std::string&) {}
  void OnPlayerFirstTimeJoined(Heard);
  void OnOpponentrFirstTimeJoined(Heard);
  void OnPlayerJoined(Heard answer);
  void OnOpponentJoined(Heard);
  void OnPlayerLeft(bool disconnected, bool fromPause);
  void OnOpponentLeft(Heard);
  void match_is_gone();
  void OnMessageReceived(Heard message);
  void OnReceivedBothReadyDelivery(Heard message);
  void OnSentReadyDelivery(Heard) {}
  void OnReceivedDeliveryOutCome(Heard message);
  void OnShotSelected(Heard message);
  void OnDeliverySelected(Heard message);
  void OnMatchOver(Heard message);
  void OnMatchOverSpecial(Heard message);
  void OnReceivedChatMessage(const std::string& text);
  void OnSentGameState(Heard) {}
  void OnUpdateOpponentTime(float seconds);
  void OnConnectRematch(Heard);
  void OnConnectedRematch(Heard message);
  void OnRematchConfomation(Heard);
  void OnRejectRematchGame(Heard);

  int match_ = 0;  // counts them: the clean-up after one leaves the next alone
};

}  // namespace Palvenor::GameServer

using Palvenor::GameServer::PalvGameWrapperApi;

}  // namespace game
