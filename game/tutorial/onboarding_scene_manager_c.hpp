// Opens and closes the tutorial's screens.
#pragma once

namespace game {

struct OnboardingSceneManager_C {
  static void OpenOnboardingLevelMap();
  static void CloseOnboardingLevelMap();
  static void OpenSignInPopupForUserSignIn();
  static void OpenSignInPopupForReplayTutMsgState();  // on the way out: tells where to find the tutorial again

  static bool IsNewUser();        // the server knows no account of this player
  static bool HasUserSignedIn();  // as a guest or with an account of the games service
};

}  // namespace game
