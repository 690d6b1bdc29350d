// PalvenorAuthentication: gets the player signed in on this device, as a guest or with his account of the games
// service, and hands over to the master server. It keeps itself beyond the first scene; a soft restart makes a new one,
// but what is static stays.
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
  static bool& isGoogleSignInPopUpOpen;
  static bool& has_account;  // he has signed in with one
  // What an attempt has ended in; the next frame acts on it.
  static bool& shouldShowSignOutButton;  // there is a user
  static bool& userNotFound;
  static std::string& userNotFoundMessage;

  Ref<Node> restoreDataPopup;
  std::optional<identity::User> firebaseUser;
  bool isCancelledLoginin = false;  // a cancelled attempt is reported twice: for this and as failed
  bool HasUserClickedSignInButton = false;
  std::function<void(bool)> OnOnboardingGoogleSignInSuccess;

  void HandleLogin();  // at the start: signs in silently, or shows the prompt
  void GuestLoggin();
  void LogginTest();  // a developer's account, of any number
  void PerformGoogleSignInprompt() { StartGooglePlaySignProcess(); }
  void PerformGoogleAutoSignin();
  void OnboardingGuestLoggin(const std::function<void(bool)>& done);
  void PerformGoogleSignInpromptOnboarding(std::function<void(bool)> done);
  // In the tutorial nothing is kept before the master server has answered, so a try that fails, or that the end of the
  // game cuts off, has changed nothing.
  void keep_account();
  void take_back_sign_in();
  // Both end in a soft restart. After it the account's sign-in begins by itself, or the prompt is shown.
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
  void OnSinInprocessDone(bool done);
  Routine WaitSignInProcessDoneRes();
  void StartGooglePlaySignProcess();
  void games_service_answered(const std::optional<identity::Account>& account);
  void identity_service_answered(const identity::Answer& answer);
  void not_found(const std::string& why);
  void just_signed_in();
  void OnSigninProccessSetStatus(bool done);
  void sign_out_and_restart();
  identity::Account account_;
};

}  // namespace Palvenor

}  // namespace game
