// The root of the match scene. It decides whether this load is the practice game or the real match and who bats first,
// wires all actors in one visible list, and starts the first innings. It answers the actors' questions (the_match()).
#pragma once
#include <array>
#include "engine/engine.hpp"

class DevarurAduStarter : public Component {
 public:
  enum GameModes { BATTING, BOWLING };  // the role of the player of this device

  static inline Ref<DevarurAduStarter>& instance = initially();
  static inline bool& isReadyForRematch = initially(false);  // set by every reload of the match scene

  GameModes currentGameMode = BATTING;
  int inningsNumber = 0;
  bool playLobbyGame = true;            // this load is the practice game
  bool stopPlayerInputInLobby = false;  // it is to give way to the real match
  std::array<int, 6> sendCounterList{}, recieveCounterList{};

  bool IsPlayerBatting() const { return currentGameMode == BATTING; }
  void SwitchRole();
  void UpdateCurrentinningsAndGameModeFromServer(int targetScore, bool isPlayerMaster);
  void SaveSendCounterValue(int message);
  void SaveRecieveCounterValue(int message);
  bool IsSendAndRecieveCountOfReadyDeliverySame() const { return sendCounterList[0] == recieveCounterList[1]; }
  static bool IsRematchGameReadyForStart() { return isReadyForRematch; }
  void ReloadScene();
  void ReloadSceneForRematch();
  void ShowSessionExpiredPopup();
  bool IsLobbyPopUpActive() const;
  void SetStateOfLobbyPopUp(bool shown);
  void DisableLobbyPopUp();
  void KillTweenAndCoroutines();

  SCENE_CLASS(DevarurAduStarter)

 protected:
  void created() override;
};

struct CoinToss {
  static bool IsPlayerBatting();  // does he bat first?
};
