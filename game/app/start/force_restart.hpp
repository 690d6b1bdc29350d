// What happens if the game can't continue: the restart prompt, the soft restart behind it, and the pop-up for an
// outdated build.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/servers/maintenance.hpp"

namespace game {

class ForceRestart : public Component {  // on the panel of the restart prompt; handles its buttons
 public:
  static constexpr const char* popupName = "ForceRestart";
  static constexpr const char* opponentNotFoundPopupName = "OpponentNotFoundPopup";
  static Ref<Node>& uIPopup;         // the prompt while it is open
  static std::string& sourceScreen;  // the last caller
  static bool& IsGameIsRestarting;   // true after the first soft restart of the process
  static bool& isClientConnecting;   // an attempt to reconnect is running

  // `source`: "IsInternetAvailable", "RestartGameAgain" or "InningsManager_M". Also stops the links. During a match it
  // does nothing, because matches have their own way to reconnect.
  static void ShowForceRestart(const std::string& source);
  static bool isRestartPopupVisible();  // false while the prompt is hidden
  static bool IsPopupVisible() { return bool(uIPopup); }
  static void OnClientConnected();  // the master link is back: closes the prompt unless the start has failed
  static void ShowOpponentNotFoundPopup();

  // Returns to scene 0 and starts again, without ending the process. These steps remove, in this order, everything that
  // outlives scenes but belongs to the session. If a step fails, the others still run.
  static Task<> RestartGame(bool isFromOnBoarding);
  struct TearDownStep {
    const char* name;
    std::function<void()> run;
  };
  static std::vector<TearDownStep>& tear_down_steps();

  Ref<Label> title, text;
  Ref<Node> backToMenuButton;  // to leave a match
  Ref<Node> connecting;        // visible while the game tries to reconnect
  Ref<Button> restartButton;

  void OnClickForceRestart();
  void OnClickBackToMainMenu();
  SCENE_CLASS(ForceRestart)

 protected:
  void created() override;
  void update() override;

 private:
  void explain_problem();
  Task<> try_again();
  bool is_waiting_for_server_ = false;  // which is being started again
};

class ForceUpdate : public Component {
 public:
  static constexpr const char* popupName = "ForceUpdate";
  static int& expectedVer;  // above 0: this build is too old, so the start has stopped
  Ref<Label> text;
  static void ShowForceUpdate(int expectedVersion);
  void OnClickUpdate();
  SCENE_CLASS(ForceUpdate)

 protected:
  void created() override;
};

}  // namespace game
