// When the game has lost the ground it stands on: one prompt with a way back, the soft restart that leads there, and
// the pop-up for a build that is too old.
#pragma once
#include "engine/engine.hpp"

class ForceRestart : public Component {  // sits on the restart prompt and hears its buttons
 public:
  static constexpr const char* popupName = "ForceRestart";
  static constexpr const char* opponentNotFoundPopupName = "OpponentNotFoundPopup";
  static inline Ref<Node>& uIPopup = initially();             // the prompt while it is up
  static inline std::string& sourceScreen = initially();      // who asked last
  static inline bool& IsGameIsRestarting = initially(false);  // since the first soft restart of the process
  static inline bool& isClientConnecting = initially(false);  // an attempt to reconnect is running

  // "IsInternetAvailable", "RestartGameAgain" or "InningsManager_M". It also stops the links, unless a match is
  // running: that has a reconnection of its own.
  static void ShowForceRestart(const std::string& source);
  static bool isRestartPopupVisible();  // it can be seen
  static bool IsPopupVisible() { return bool(uIPopup); }
  static void OnClientConnected();  // the master link is back: the prompt goes
  static void OnConnectFailed();    // the attempt is over, the next press makes another
  static void ShowOpponentNotFoundPopup();
  static Task<> RestartGame(bool isFromOnBoarding);  // down to scene 0 and up again, without leaving the program

  void OnClickForceRestart();
  void OnClickBackToMainMenu();
  SCENE_CLASS(ForceRestart)
};

class ForceUpdate : public Component {
 public:
  static constexpr const char* popupName = "ForceUpdate";
  static inline int& expectedVer = initially(0);
  static void ShowForceUpdate(int expectedVersion);
  void OnClickUpdate();
  SCENE_CLASS(ForceUpdate)
};
