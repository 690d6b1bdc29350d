// When the game has lost the ground it stands on: one prompt with a way back, the soft restart that leads there, and
// the pop-up for a build that is too old.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/servers/maintenance.hpp"

namespace game {

class ForceRestart : public Component {  // sits on the restart prompt's panel and hears its buttons
 public:
  static constexpr const char* popupName = "ForceRestart";
  static constexpr const char* opponentNotFoundPopupName = "OpponentNotFoundPopup";
  static Ref<Node>& uIPopup;         // the prompt while it is up
  static std::string& sourceScreen;  // who asked last
  static bool& IsGameIsRestarting;   // since the first soft restart of the process
  static bool& isClientConnecting;   // an attempt to reconnect is running

  // "IsInternetAvailable", "RestartGameAgain" or "InningsManager_M". It also stops the links, unless a match is
  // running: that has a reconnection of its own.
  static void ShowForceRestart(const std::string& source);
  static bool isRestartPopupVisible();  // it can be seen
  static bool IsPopupVisible() { return bool(uIPopup); }
  static void OnClientConnected();  // the master link is back: the prompt goes
  static void ShowOpponentNotFoundPopup();

  // Down to scene 0 and up again, without leaving the program. What outlives scenes and belongs to the session is taken
  // down by these steps, in their order; one that fails doesn't keep the others from running.
  static Task<> RestartGame(bool isFromOnBoarding);
  struct TearDown {
    const char* what;
    std::function<void()> run;
  };
  static std::vector<TearDown>& tear_down();

  Ref<Label> title, text;
  Ref<Node> backToMenuButton;  // a match's way out
  Ref<Node> connecting;        // shown while an attempt is running
  Ref<Button> restartButton;

  void OnClickForceRestart();
  void OnClickBackToMainMenu();
  SCENE_CLASS(ForceRestart)

 protected:
  void created() override;
  void update() override;

 private:
  void tell_what_is_wrong();
};

class ForceUpdate : public Component {
 public:
  static constexpr const char* popupName = "ForceUpdate";
  static int& expectedVer;  // above 0: the start has ended, this build is too old
  static void ShowForceUpdate(int expectedVersion);
  void OnClickUpdate();
  SCENE_CLASS(ForceUpdate)
};

}  // namespace game
