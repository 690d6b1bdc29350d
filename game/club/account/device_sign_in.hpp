// PalvenorAuthentication: signs the player in on this device, as a guest or with an account of the games service, and
// then hands over to the master server. It outlives the first scene. A soft restart creates a new instance but keeps
// the static members.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "engine/platform/identity.hpp"
#include "game/club/account/sign_in_information.hpp"

namespace game {

namespace Palvenor {

class PalvenorAuthentication : public Component {
 public:
  static SignInAuth::StartupSignInIinformation& startupSignInIinformation;
  static Ref<PalvenorAuthentication>& instance;
  static bool& _isUserSignInDoneInInitScene;  // with an account, in this process
  static bool& isGoogleSignInPopUpOpen;       // promised: never read
  static bool& has_account;                   // the player has signed in with an account
  // Results of a sign-in attempt, handled in the next frame.
  static bool& shouldShowSignOutButton;  // a user was found
  static bool& userNotFound;
  static std::string& userNotFoundMessage;

  Ref<Node> restoreDataPopup;
  std::optional<identity::User> firebaseUser;
  bool isCancelledLoginin = false;          // a cancelled attempt is reported twice: as cancelled and as failed
  bool HasUserClickedSignInButton = false;  // promised: never read
  std::function<void(bool)> OnOnboardingGoogleSignInSuccess;

  void HandleLogin();  // call at the start: signs in silently or shows the prompt
  void GuestLoggin();
  void LogginTest();  // signs in with a developer's account, which may have any ID
  void PerformGoogleSignInprompt() { StartGooglePlaySignProcess(); }
  void PerformGoogleAutoSignin();
  void OnboardingGuestLoggin(const std::function<void(bool)>& on_done);
  void PerformGoogleSignInpromptOnboarding(std::function<void(bool)> on_done);
  // In the tutorial nothing is stored before the master server has answered. So an attempt that fails or is cut off
  // leaves no trace.
  void store_account();
  void undo_sign_in();
  // Both end in a soft restart. After it the account's sign-in starts by itself, or the prompt opens.
  void SetSigninFromSetting();
  void SetSignOutFromSetting();
  void EnableShowPopup();
  void EventRestoreData(bool restore);
  void ShowLoadingPanel();
  void HideLoadingPanel();

  SCENE_CLASS(PalvenorAuthentication)

 protected:
  void created() override;
  void update() override;

 private:
  void ShowLogginPrompt();
  void SignInProcessDoneRes();
  void OnSinInprocessDone(bool success);
  Routine WaitSignInProcessDoneRes();
  void StartGooglePlaySignProcess();
  void on_games_service_reply(const std::optional<identity::Account>& account);
  void on_identity_service_reply(const identity::Answer& answer);
  void fail_sign_in(const std::string& reason);
  void on_signed_in();
  void OnSigninProccessSetStatus(bool success);
  void sign_out_and_restart();
  identity::Account account_;
};

}  // namespace Palvenor

}  // namespace game
