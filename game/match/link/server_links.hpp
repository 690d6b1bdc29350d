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
  // promised: shouldSendTestMessage is never read
  bool disableResume = false, shouldPlayerJoinLastGame = false, shouldSendTestMessage = false;
  std::vector<int> expectedMessage, pendingSendMessages;
  const std::vector<int> messagesBattingClient{104}, messagesBowlingClient{102, 103};
  bool canStartZoneServer = false;

  Ref<PalvenorNewZoneServer> dzs;  // the matchmaking client; null until the player is known
  Ref<ReConnectManager> reConnectManager;

  // The link to the master server.
  void StartMasterServer();
  void StopMasterServer();
  Task<> ReConnectMasterServer();
  bool IsApiServerConnected() const;
  void Initialize();                    // signs the player in as last time
  void InitializeSigninInformnation();  // only reads how the player signed in last
  void InitRestofTheServer();           // call it once the player is known

  void SendMessageToMatchMakingServer(int eventId, const records::Bytes& message);
  static std::string IsPlayerInMaintainence() { return isplayerInBackUpServerMode ? "1" : "0"; }
  void StartZoneServer();  // connects in the next frame of the match scene
  void StopZoneServer();
  Task<> StopGracefullyZoneServer();  // called once a match has been found
  void InitReconnectManager();
  Task<> InitZoneServer();  // creates the matchmaking client a second later
  Task<> RetryConnectGameServer(bool, std::string source);
  void ResetNetworkingInfo();  // called after a match
  void ResetReconnectingEvent();
  bool IsGameOverByDisconnected() const { return reConnectManager->IsGameOverByDisconnected; }
  bool IsPlayerWonByDisconnected() const { return reConnectManager->IsPlayerWonByDisconnected; }
  bool IsplayerIngameOverPage() const { return reConnectManager->isPlayerinGameOverPage(); }

  void created() override;
  void update() override;
  void app_paused(bool paused) override;
  void app_focused(bool focused) override;
  void app_quitting() override;

  // ---- promised: the game itself calls none of these
  static Ref<Node> GetInstantiateObject(const Ref<Node>& item);  // a copy at the same place
  static void DestryObject(const Ref<Node>& object);

  SCENE_CLASS(PalvenorNetworkManager)

 private:
  Held<ReConnectManager> reconnect_manager_;  // its tasks may outlive this object
};

}  // namespace game
