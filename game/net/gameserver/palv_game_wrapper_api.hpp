// The match's only door to the game server: who plays whom, the match's flags, and every message that is sent. Matches
// against the virtual server and the practice game send nothing through it. It outlives all scenes.
#pragma once
#include "game/core/palv_event_handler.hpp"
#include "game/net/gameserver/re_connect_manager.hpp"
#include "records/match/messages.hpp"

namespace Palvenor::GameServer {

struct PlayerIfnormation {
  std::string roomID, userID, opponentID;
  bool isItMaster = false;  // bats first
  bool IsOpponentBot = false;
  std::string MasterID;
};

class PalvGameWrapperApi : public Component {
 public:
  static inline Ref<PalvGameWrapperApi>& Instance = initially();
  static inline bool& GoToIngame = initially(false);  // the practice game may give way to the real match

  std::string Ip;
  int Port = 5000;
  PlayerIfnormation playerIfnormation;
  bool IsGameOver = false;
  bool IsGameStarted = false;
  bool LastTimeWasConnected = false;
  bool waitingForDeliverySelectedForBot = false;  // a ball is ready, and the bot has not begun to bowl it

  void CreateGameClient();  // there is no game server yet, so there never is a client
  void AssignMatchInfo(const PlayerIfnormation& match);
  void GameOverDisconnect();

  // Whether messages go to the game server: not in the practice game, and not while the virtual server answers. Without
  // a client those that may go are dropped too.
  bool CanSend() const;
  void SendReadyDelivery(const records::Ready&) {}
  void SendDeliverySelected(const Texts&) {}
  void SendShotSelected(const Texts&) {}
  void SendDeliveryOutCome(const Texts&) {}
  void SendBatsManUpdatePosition(const std::string&) {}

  void SetIsGameOver(bool over) { IsGameOver = over; }
  bool GetIsGameOver() const { return IsGameOver; }
  void SetIsgameStarted(bool started) { IsGameStarted = started; }
  bool GetIsGameStarted() const { return IsGameStarted; }
  static void SetGoToInGame(bool go) { GoToIngame = go; }
  static bool CanGoInGame() { return GoToIngame; }
  void SetIsPlayerIsMaster(bool master) { playerIfnormation.isItMaster = master; }
  bool GetIsPlayerIsMaster() const { return playerIfnormation.isItMaster; }
  bool GetIsOpponentBot() const { return playerIfnormation.IsOpponentBot; }
  const std::string& GetPlayerID() const { return playerIfnormation.userID; }
  const std::string& GetOpponentID() const { return playerIfnormation.opponentID; }
  const std::string& GetMasterId() const { return playerIfnormation.MasterID; }
  const std::string& GetRoomId() const { return playerIfnormation.roomID; }
  Ref<ReConnectManager> GetReconnectmanager() const;

  // What only a client keeps. There is none, so nothing is kept, and these are the answers of its absence.
  void SetPlayerJoinedGame(bool) {}
  bool GetIsPlayerJoined() const { return false; }
  bool GetisPlayerJoined() const { return false; }
  bool GetIsClientConnected() const { return false; }
  bool GetIsSelfDisconnected() const { return true; }
  bool GetisOpponentLeft() const { return false; }
  void SetIsMatchCompleted(bool) {}
  bool GetIsMatchCompleted() const { return true; }
  void SetIsIsReadyDeliverySent(bool) {}
  bool GetIsIsReadyDeliverySent() const { return false; }
  void SetIsIsPlayerLeftReadyDeliveryCouldNotSend(bool) {}
  bool GetIsPlayerLeftReadyDeliveryCouldNotSend() const { return false; }
  void SetUserRemainingTime(std::int64_t) {}
  void SetDefaultUserRemainingTime(std::int64_t) {}
  std::int64_t GetUserRemainingTime() const { return 45; }
  void SetOpponentRemainingTime(float) {}
  float GetOpponentRemainingTime() const;

  void created() override;
  void update() override;  // in a match against a bot it starts the bot's delivery
  SCENE_CLASS(PalvGameWrapperApi)
};

}  // namespace Palvenor::GameServer

using Palvenor::GameServer::PalvGameWrapperApi;
using Palvenor::GameServer::PlayerIfnormation;
