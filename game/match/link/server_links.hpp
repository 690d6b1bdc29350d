// PalvenorNetworkManager: the root of the game's links to its servers. It outlives all scenes.
#pragma once
#include "engine/engine.hpp"
#include "game/club/servers/link_state.hpp"
#include "game/match/recovery/re_connect_manager.hpp"
#include "records/record.hpp"

namespace game {

class PalvenorNewZoneServer;

class PalvenorNetworkManager : public Component {
 public:
  static Ref<PalvenorNetworkManager>& instance;
  static std::string& EncryptedIDZone;
  static bool& isplayerInBackUpServerMode;
  static bool& isCountryMode;
  static bool& isMaintainenceEnabled;
  static bool& firstTimeMasterClientConnected;

  TestLoginStructure testLoginStructure;
  bool disableResume = false, shouldPlayerJoinLastGame = false, shouldSendTestMessage = false;
  std::vector<int> expectedMessage, pendingSendMessages;
  const std::vector<int> messagesBattingClient{104}, messagesBowlingClient{102, 103};
  bool canStartZoneServer = false;

  Ref<PalvenorNewZoneServer> dzs;  // the matchmaking client, once the player is known
  Ref<ReConnectManager> reConnectManager;

  // The link to the master server.
  void StartMasterServer();
  void StopMasterServer();
  Task<> ReConnectMasterServer();
  bool IsApiServerConnected() const;
  void Initialize();                    // reads how he signed in last, and signs him in
  void InitializeSigninInformnation();  // only reads it
  void InitRestofTheServer();           // once he is known

  void SendMessageToMatchMakingServer(int eventId, const records::Bytes& message);
  static std::string IsPlayerInMaintainence() { return isplayerInBackUpServerMode ? "1" : "0"; }
  void StartZoneServer();  // the link begins in the match scene's next frame
  void StopZoneServer();
  Task<> StopGracefullyZoneServer();  // once the match is agreed
  void InitReconnectManager();
  Task<> InitZoneServer();  // the matchmaking client is there a second later
  Task<> RetryConnectGameServer(bool, std::string source);
  void ResetNetworkingInfo();  // after a match
  void ResetReconnectingEvent();
  bool IsGameOverByDisconnected() const { return reConnectManager->IsGameOverByDisconnected; }
  bool IsPlayerWonByDisconnected() const { return reConnectManager->IsPlayerWonByDisconnected; }
  bool IsplayerIngameOverPage() const { return reConnectManager->isPlayerinGameOverPage; }

  void created() override;
  void update() override;
  void app_paused(bool paused) override;
  void app_focused(bool focused) override;
  void app_quits() override;

  // ---- promised: the game itself calls none of these
  static Ref<Node> GetInstantiateObject(const Ref<Node>& item);  // a copy, where the item is
  static void DestryObject(const Ref<Node>& object);

  SCENE_CLASS(PalvenorNetworkManager)

 private:
  Held<ReConnectManager> reconnect_manager_;  // its tasks may outlive this object
};

}  // namespace game
