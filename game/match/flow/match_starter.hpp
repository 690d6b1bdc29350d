// DevarurAduStarter: the root of the match scene. It decides whether this load is the practice game or the real match
// and who bats first, wires all actors in one visible list, and answers their questions (the_match()).
#pragma once
#include <array>

#include "engine/engine.hpp"

namespace game {

class Batting_C;
class Bowling_C;
class Bowling_M;
class BowlerController2;
class GameOver_C;
class GameOver_M;
class GameTimer_C;
class InningsManager_C;
class InningsManager_M;
class InningsStart_C;
class InningsStart_M;
class LobbyPopup;
class OverChange_C;
class OverChange_M;
class PlayerSelection_C;
class SuperOverManager_C;
class Teams;
struct MatchContext;

class DevarurAduStarter : public Component {
 public:
  enum GameModes { BATTING, BOWLING };  // the local player's role

  static Ref<DevarurAduStarter>& instance;
  static bool& isReadyForRematch;  // set by every reload of the match scene

  GameModes currentGameMode = BATTING;
  int inningsNumber = 0;
  bool playLobbyGame = true;                                   // this load is the practice game
  bool stopPlayerInputInLobby = false;                         // the real match is about to replace the practice game
  std::array<int, 6> sendCounterList{}, recieveCounterList{};  // messages by type, for diagnosis only

  // Parts of the scene.
  Ref<InningsManager_M> inningsManager_M;
  Ref<InningsStart_M> inningsStart_M;
  Ref<OverChange_M> overChangeM;
  Ref<GameOver_M> gameOver_M;
  Ref<Teams> teams;
  Ref<Bowling_M> bowling_M;
  Ref<BowlerController2> bowlerController;
  // Parts of the interface, which the menu creates.
  Ref<InningsManager_C> inningsManager_C;
  Ref<Batting_C> batting_C;
  Ref<LobbyPopup> lobbyPopup;
  Ref<PlayerSelection_C> playerSelection;
  Ref<SuperOverManager_C> superOverManager_C;

  bool IsPlayerBatting() const { return currentGameMode == BATTING; }
  void SwitchRole();
  void UpdateCurrentinningsAndGameModeFromServer(int targetScore, bool isPlayerMaster);
  void SaveSendCounterValue(int message);
  void SaveRecieveCounterValue(int message);
  bool IsSendAndRecieveCountOfReadyDeliverySame() const { return sendCounterList[0] == recieveCounterList[1]; }
  void ShowSessionExpiredPopup(const std::string& message = "");  // the invited friend didn't come in time
  void stop_searching();                                          // the player returns to the menu
  void ReloadScene();
  void ReloadSceneForRematch();
  bool IsLobbyPopUpActive() const;
  void SetStateOfLobbyPopUp(bool shown);
  void DisableLobbyPopUp() { SetStateOfLobbyPopUp(false); }
  void KillTweenAndCoroutines();  // stops the menu's tweens too
  static void TogglePause();      // for developers; does nothing while the match is slowed down

  // ---- promised: the game itself calls none of these
  static bool IsRematchGameReadyForStart() { return isReadyForRematch; }

  SCENE_CLASS(DevarurAduStarter)

 protected:
  void created() override;
  void started() override;
  void update() override;

 private:
  void CheckLobbyStatus();
  void reload(bool rematch);
  void ConnectToRematch();
  void StartEverything();
  void ResetAllCounters();
  void InitializeAllReferences();
  Routine StartGame();
  Routine ConnectToServer();
  Ref<RunningRoutine> connecting_;
};

struct CoinToss {
  static bool IsPlayerBatting();  // true if the player bats first
};

MatchContext running_match_context();

}  // namespace game
