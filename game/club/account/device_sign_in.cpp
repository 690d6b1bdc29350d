#include "game/club/account/device_sign_in.hpp"

#include "engine/input/keys.hpp"
#include "engine/platform/device.hpp"
#include "engine/script/calls.hpp"
#include "engine/ui/rect.hpp"
#include "game/club/account/account_sign_in.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/account/sign_in_prompt.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/club/servers/link_state.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/ways.hpp"
#include "game/core/widgets/loading.hpp"

namespace game {

namespace Palvenor {
SignInAuth::StartupSignInIinformation& PalvenorAuthentication::startupSignInIinformation = initially();
Ref<PalvenorAuthentication>& PalvenorAuthentication::instance = initially();
bool& PalvenorAuthentication::_isUserSignInDoneInInitScene = initially(false);
bool& PalvenorAuthentication::isGoogleSignInPopUpOpen = initially(false);
bool& PalvenorAuthentication::has_account = initially(false);
bool& PalvenorAuthentication::shouldShowSignOutButton = initially(false);
bool& PalvenorAuthentication::userNotFound = initially(false);
std::string& PalvenorAuthentication::userNotFoundMessage = initially();

using namespace SignInAuth;
SCENE_FIELDS(PalvenorAuthentication, restoreDataPopup, &PalvenorAuthentication::EnableShowPopup,
             &PalvenorAuthentication::EventRestoreData)
SCRIPT_CALLS(PalvenorAuthentication, &PalvenorAuthentication::SetSigninFromSetting,
             &PalvenorAuthentication::SetSignOutFromSetting)

static StartupSignInIinformation& state() { return PalvenorAuthentication::startupSignInIinformation; }

static void set_state(SignInStatus status, SignInMode mode, int rid, const std::string& player) {
  state().SetSignInStatus(status);
  state().SetSignInMode(mode);
  state().SetRid(rid);
  state().SetPlayerID(player);
}
static void authenticate() {
  if (state().signInStatus == Signin && MaintainenceHandler::maintienceStatusServerInfo.isMaintainenceOn != "1")
    AuthManager::ReadyForAuthentication();
}

void PalvenorAuthentication::created() {
  if (instance) return;
  instance = this;
  node().keep();
}

// ---- at the start

void PalvenorAuthentication::HandleLogin() {
  if (state().IsPlayerSignInFromSetting == 1) {
    state().SetIsPlayerSignInFromSetting(0);
    return PerformGoogleAutoSignin();
  }
  if (state().signInStatus == SignOut) return ShowLogginPrompt();
  SignInPrompt::settled();
  SignInProcessDoneRes();
}
void PalvenorAuthentication::ShowLogginPrompt() {
  if (auto view = SignInPrompt::instance) view->UpdateStateOfSignInObject(true);
}
void PalvenorAuthentication::SignInProcessDoneRes() {
  if (auto view = SignInPrompt::instance) view->LoadingBarState(true);
  state().SaveSignInInformation();
  authenticate();
}

// ---- on the initial screen

void PalvenorAuthentication::GuestLoggin() {
  set_state(Signin, GuestMode, 0, "");
  OnSinInprocessDone(true);
}
void PalvenorAuthentication::LogginTest() {
  const auto& login = LinkState::developer;
  set_state(Signin, GoogleSigninMode, login.rid, login.playerId);
  OnSinInprocessDone(true);
}
void PalvenorAuthentication::OnSinInprocessDone(bool done) {
  if (done) start(WaitSignInProcessDoneRes());
  else if (auto view = SignInPrompt::instance) view->UpdateResponse(false);
}
Routine PalvenorAuthentication::WaitSignInProcessDoneRes() {
  co_await seconds(2);
  if (auto view = SignInPrompt::instance) view->UpdateResponse(true);
  co_await seconds(1);
  if (auto view = SignInPrompt::instance) {
    view->DisableAllUI();
    view->LoadingBarState(true);
  }
  SignInPrompt::settled();
  state().SaveSignInInformation();
  authenticate();
}

// ---- with an account of the games service

static void tell(bool success, const std::string& message) {
  AnalyticsManager::RecordEvent("Gpgs_SignInCallBack", {{"Success", true_false(success)}, {"msg", message}});
}

void PalvenorAuthentication::PerformGoogleAutoSignin() {
  HasUserClickedSignInButton = true;
  if (auto view = SignInPrompt::instance) view->wait_for_account();
  StartGooglePlaySignProcess();
}
void PalvenorAuthentication::StartGooglePlaySignProcess() {
  AnalyticsManager::RecordEvent("Gpgs_AutoSignIn");
  userNotFound = false;
  isGoogleSignInPopUpOpen = true;
  PalvenorUtils::Log(std::to_string(PlayerDataInfo::SignInSessionNumber()));
  // Answers may come on any thread. Each is posted to the next frame, and dropped if this object no longer exists.
  identity::ask_for_account([self = Ref(this)](std::optional<identity::Account> account) {
    post([self, account = std::move(account)] {
      if (self) self->games_service_answered(account);
    });
  });
}
void PalvenorAuthentication::games_service_answered(const std::optional<identity::Account>& account) {
  if (!account) {
    PlayerDataInfo::SetUserPlayerId("");
    return not_found("SignInFailed");
  }
  if (account->server_code.empty()) return not_found("ServerAuthCodeNotFound");
  if (!identity::available()) {
    if (!PlayerDataInfo::GetUserPlayerId().empty()) PlayerDataInfo::SetUserRidInPlayerPrefs(0);
    PlayerDataInfo::SetUserPlayerId("");
    return not_found("AuthNull");
  }
  account_ = *account;
  identity::sign_in(account->server_code, [self = Ref(this)](identity::Answer answer) {
    post([self, answer = std::move(answer)] {
      if (self) self->identity_service_answered(answer);
    });
  });
}
void PalvenorAuthentication::identity_service_answered(const identity::Answer& answer) {
  if (answer.cancelled) {
    isCancelledLoginin = true;
    PlayerDataInfo::SetUserPlayerId("");
    return not_found("SignInCancelled");
  }
  if (answer.faulted) {
    if (PlayerDataInfo::IsSigninGameRestarting() <= 0 && !_isUserSignInDoneInInitScene)
      PlayerDataInfo::SetUserPlayerId("");
    return not_found("SignInFaulted");
  }
  firebaseUser = answer.user;
  if (firebaseUser) {
    shouldShowSignOutButton = true;
    return;
  }
  PlayerDataInfo::SetUserPlayerId("");
  PlayerDataInfo::GooglePlayName("");
  PlayerDataInfo::PlayerEmail("");
  tell(true, "UserNotFound");
  not_found("UserNotFound");
}
void PalvenorAuthentication::not_found(const std::string& why) {
  userNotFoundMessage = why;
  userNotFound = true;
  isGoogleSignInPopUpOpen = false;
}

void PalvenorAuthentication::update() {
  if (device::developer_build() && key_pressed("o")) {
    state().SetSignInMode(GoogleSigninMode);
    state().SaveSignInInformation();
  }
  if (state().signInStatus == SignOut && shouldShowSignOutButton && !account_.email.empty()) just_signed_in();
  if (isCancelledLoginin) {
    HideLoadingPanel();
    PlayerDataInfo::GooglePlayName("");
    isCancelledLoginin = false;
    PlayerDataInfo::SetUserPlayerId("");
    OnSigninProccessSetStatus(false);
  }
  if (userNotFound) {
    OnSigninProccessSetStatus(false);
    userNotFound = false;
    tell(false, userNotFoundMessage);
  }
}
void PalvenorAuthentication::just_signed_in() {
  shouldShowSignOutButton = false;
  const bool in_tutorial = PalvenorSceneManager::currentSceneMode == Tutorial_Scene;
  if (in_tutorial && !OnOnboardingGoogleSignInSuccess) return take_back_sign_in();  // the player has closed the pop-up
  state().SetPlayerID(account_.email);
  state().SetSignInStatus(Signin);
  state().SetSignInMode(GoogleSigninMode);
  if (!in_tutorial) keep_account();
  if (state().IsPlayerSignInFromSetting == 1) SignInProcessDoneRes();
  else OnSigninProccessSetStatus(true);
  tell(true, "UserFound");
}
void PalvenorAuthentication::keep_account() {
  if (!firebaseUser) return;  // a guest
  _isUserSignInDoneInInitScene = has_account = true;
  PlayerDataInfo::SetUserPlayerId(account_.email);
  PlayerDataInfo::oldId(firebaseUser->id);
  PlayerDataInfo::PlayerEmail(account_.email);
  PlayerDataInfo::GooglePlayName(firebaseUser->name);
  AnalyticsManager::SetUserPropertyEmail(account_.email);
}
void PalvenorAuthentication::OnSigninProccessSetStatus(bool done) {
  if (PalvenorSceneManager::currentSceneMode == Init_Scene) return OnSinInprocessDone(done);
  if (PalvenorSceneManager::currentSceneMode != Tutorial_Scene) return;
  if (const auto tell_pop_up = std::exchange(OnOnboardingGoogleSignInSuccess, {})) tell_pop_up(done);
}

// ---- in the tutorial and the settings

void PalvenorAuthentication::OnboardingGuestLoggin(const std::function<void(bool)>& done) {
  const bool reachable = PalvenorUtils::IsInternetAvailable();
  if (reachable) set_state(Signin, GuestMode, 0, "");
  done(reachable);
}
void PalvenorAuthentication::PerformGoogleSignInpromptOnboarding(std::function<void(bool)> done) {
  if (!PalvenorUtils::IsInternetAvailable()) return done(false);
  set_state(SignOut, NoMode, 0, "");  // clears the state of an earlier session
  OnOnboardingGoogleSignInSuccess = std::move(done);
  StartGooglePlaySignProcess();
}

void PalvenorAuthentication::take_back_sign_in() {
  state().Init();
  OnOnboardingGoogleSignInSuccess = {};
  firebaseUser.reset();
  account_ = {};
}

void PalvenorAuthentication::sign_out_and_restart() {
  set_state(SignOut, NoMode, 0, "");
  state().SaveSignInInformation();
  the_ways().restart(false);
}
void PalvenorAuthentication::SetSigninFromSetting() {
  state().SetIsPlayerSignInFromSetting(1);
  sign_out_and_restart();
}
void PalvenorAuthentication::SetSignOutFromSetting() { sign_out_and_restart(); }

// ---- panels

void PalvenorAuthentication::EnableShowPopup() {
  if (!restoreDataPopup) return;
  restoreDataPopup->activate(true);
  rect_of(restoreDataPopup)->at({0, 0});
}
void PalvenorAuthentication::EventRestoreData(bool restore) {
  AnalyticsManager::RecordEvent(restore ? "RestoreData_True" : "RestoreData_False");
}
void PalvenorAuthentication::ShowLoadingPanel() {
  if (Loading::instance) Loading::instance->ShowLoading();
}
void PalvenorAuthentication::HideLoadingPanel() {
  if (Loading::instance) Loading::instance->HideLoading();
}

}  // namespace Palvenor

}  // namespace game
