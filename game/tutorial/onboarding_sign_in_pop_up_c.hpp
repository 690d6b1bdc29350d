// The pop-up over the tutorial's map in which existing players sign in. With an account they may skip the tutorial. It
// is also the way out of the tutorial, which restarts the game.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/servers/maintenance.hpp"

namespace game {

class OnboardingSignInPopUp_C : public Component {
 public:
  static constexpr const char* popupName = "OnboardingSignInPopUp";
  static Ref<OnboardingSignInPopUp_C>& instance;

  struct SignInButton {
    Ref<Rect> button;
    Ref<Node> icon, loading, successful;
    float rest = 0;  // position beside the other button
    SCENE_RECORD(button, icon, loading, successful, rest)
  };
  SignInButton googlePlay, guest;
  Ref<Node> SignInObj, ExistingUserStateobj, NewUserStateObj, ReplayTutMsgObj;  // only one of them is visible
  Ref<Label> headetText;
  Ref<Button> closeButton;

  void ShowSignInState() { show(SignInObj, "Sign In"); }
  void ShowExistingUserState() { show(ExistingUserStateobj, "Account Found!"); }
  void ShowNewUserState() { show(NewUserStateObj, "New User"); }
  void ShowReplayTutMsgState();

  void OnClickGoogleSignIn();
  void OnClickGuestSignIn();
  void OnClickContinueToTutorial() { ClosePopup(); }
  void OnClickSkipTutorial();
  void OnClickContinueToMainMenu();
  void ClosePopup();

  SCENE_CLASS(OnboardingSignInPopUp_C)

 protected:
  void created() override { MaintainenceHandler::tutorial_sign_in = instance = this; }

 private:
  void show(const Ref<Node>& panel, const char* title);
  void show_progress(bool as_guest);
  void OnSignInComplete(bool success);
  void OnMaintainenceSuccess(bool success);
  void OnAuthSucess(bool success, bool account_exists);
  void cancel_sign_in();  // cancels a failed sign-in
  void show_failure(const std::string& message);
  void EnableCloseButton() { closeButton->usable = true; }
  bool isGuestLogin = false, account_exists_ = false, is_signing_in_ = false;
  void show_account_state() { account_exists_ ? ShowExistingUserState() : ShowNewUserState(); }
};

}  // namespace game
