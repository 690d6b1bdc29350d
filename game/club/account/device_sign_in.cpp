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
#include "game/core/transitions.hpp"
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

static StartupSignInIinformation& sign_in_state() { return PalvenorAuthentication::startupSignInIinformation; }

static void set_sign_in_state(SignInStatus status, SignInMode mode, int rid, const std::string& player) {
  sign_in_state().SetSignInStatus(status);
  sign_in_state().SetSignInMode(mode);
  sign_in_state().SetRid(rid);
  sign_in_state().SetPlayerID(player);
}
static void authenticate() {
  if (sign_in_state().signInStatus == Signin && MaintainenceHandler::maintienceStatusServerInfo.isMaintainenceOn != "1")
    AuthManager::ReadyForAuthentication();
}

void PalvenorAuthentication::created() {
  if (instance) return;
  instance = this;
  node().keep_across_scenes();
}

// ---- at the start

void PalvenorAuthentication::HandleLogin() {
  if (sign_in_state().IsPlayerSignInFromSetting == 1) {
    sign_in_state().SetIsPlayerSignInFromSetting(0);
    return PerformGoogleAutoSignin();
  }
  if (sign_in_state().signInStatus == SignOut) return ShowLogginPrompt();
  SignInPrompt::method_chosen();
  SignInProcessDoneRes();
}
void PalvenorAuthentication::ShowLogginPrompt() {
  if (auto view = SignInPrompt::instance) view->UpdateStateOfSignInObject(true);
}
void PalvenorAuthentication::SignInProcessDoneRes() {
  if (auto view = SignInPrompt::instance) view->LoadingBarState(true);
  sign_in_state().SaveSignInInformation();
  authenticate();
}

// ---- on the initial screen

void PalvenorAuthentication::GuestLoggin() {
  set_sign_in_state(Signin, GuestMode, 0, "");
  OnSinInprocessDone(true);
}
void PalvenorAuthentication::LogginTest() {
  const auto& login = LinkState::developer_login;
  set_sign_in_state(Signin, GoogleSigninMode, login.rid, login.playerId);
  OnSinInprocessDone(true);
}
void PalvenorAuthentication::OnSinInprocessDone(bool success) {
  if (success) start(WaitSignInProcessDoneRes());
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
  SignInPrompt::method_chosen();
  sign_in_state().SaveSignInInformation();
  authenticate();
}

// ---- with an account of the games service

static void record_sign_in_result(bool success, const std::string& message) {
  AnalyticsManager::RecordEvent("Gpgs_SignInCallBack", {{"Success", true_false(success)}, {"msg", message}});
}

void PalvenorAuthentication::PerformGoogleAutoSignin() {
  HasUserClickedSignInButton = true;
  if (auto view = SignInPrompt::instance) view->show_account_wait();
  StartGooglePlaySignProcess();
}
void PalvenorAuthentication::StartGooglePlaySignProcess() {
  AnalyticsManager::RecordEvent("Gpgs_AutoSignIn");
  userNotFound = false;
  isGoogleSignInPopUpOpen = true;
  PalvenorUtils::Log(std::to_string(PlayerDataInfo::SignInSessionNumber()));
  // Answers may come on any thread. Each is posted to the next frame, and dropped if this object no longer exists.
  identity::request_account([self = Ref(this)](std::optional<identity::Account> account) {
    post([self, account = std::move(account)] {
      if (self) self->on_games_service_reply(account);
    });
  });
}
void PalvenorAuthentication::on_games_service_reply(const std::optional<identity::Account>& account) {
  if (!account) {
    PlayerDataInfo::SetUserPlayerId("");
    return fail_sign_in("SignInFailed");
  }
  if (account->server_code.empty()) return fail_sign_in("ServerAuthCodeNotFound");
  if (!identity::available()) {
    if (!PlayerDataInfo::GetUserPlayerId().empty()) PlayerDataInfo::SetUserRidInPlayerPrefs(0);
    PlayerDataInfo::SetUserPlayerId("");
    return fail_sign_in("AuthNull");
  }
  account_ = *account;
  identity::sign_in(account->server_code, [self = Ref(this)](identity::Answer answer) {
    post([self, answer = std::move(answer)] {
      if (self) self->on_identity_service_reply(answer);
    });
  });
}
void PalvenorAuthentication::on_identity_service_reply(const identity::Answer& answer) {
  if (answer.cancelled) {
    isCancelledLoginin = true;
    PlayerDataInfo::SetUserPlayerId("");
    return fail_sign_in("SignInCancelled");
  }
  if (answer.faulted) {
    if (PlayerDataInfo::IsSigninGameRestarting() <= 0 && !_isUserSignInDoneInInitScene)
      PlayerDataInfo::SetUserPlayerId("");
    return fail_sign_in("SignInFaulted");
  }
  firebaseUser = answer.user;
  if (firebaseUser) {
    shouldShowSignOutButton = true;
    return;
  }
  PlayerDataInfo::SetUserPlayerId("");
  PlayerDataInfo::GooglePlayName("");
  PlayerDataInfo::PlayerEmail("");
  record_sign_in_result(true, "UserNotFound");
  fail_sign_in("UserNotFound");
}
void PalvenorAuthentication::fail_sign_in(const std::string& reason) {
  userNotFoundMessage = reason;
  userNotFound = true;
  isGoogleSignInPopUpOpen = false;
}

void PalvenorAuthentication::update() {
  if (device::developer_build() && key_pressed("o")) {
    sign_in_state().SetSignInMode(GoogleSigninMode);
    sign_in_state().SaveSignInInformation();
  }
  if (sign_in_state().signInStatus == SignOut && shouldShowSignOutButton && !account_.email.empty()) on_signed_in();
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
    record_sign_in_result(false, userNotFoundMessage);
  }
}
void PalvenorAuthentication::on_signed_in() {
  shouldShowSignOutButton = false;
  const bool in_tutorial = PalvenorSceneManager::currentSceneMode == Tutorial_Scene;
  if (in_tutorial && !OnOnboardingGoogleSignInSuccess) return undo_sign_in();  // the player has closed the pop-up
  sign_in_state().SetPlayerID(account_.email);
  sign_in_state().SetSignInStatus(Signin);
  sign_in_state().SetSignInMode(GoogleSigninMode);
  if (!in_tutorial) store_account();
  if (sign_in_state().IsPlayerSignInFromSetting == 1) SignInProcessDoneRes();
  else OnSigninProccessSetStatus(true);
  record_sign_in_result(true, "UserFound");
}
void PalvenorAuthentication::store_account() {
  if (!firebaseUser) return;  // a guest
  _isUserSignInDoneInInitScene = has_account = true;
  PlayerDataInfo::SetUserPlayerId(account_.email);
  PlayerDataInfo::oldId(firebaseUser->id);
  PlayerDataInfo::PlayerEmail(account_.email);
  PlayerDataInfo::GooglePlayName(firebaseUser->name);
  AnalyticsManager::SetUserPropertyEmail(account_.email);
}
void PalvenorAuthentication::OnSigninProccessSetStatus(bool success) {
  if (PalvenorSceneManager::currentSceneMode == Init_Scene) return OnSinInprocessDone(success);
  if (PalvenorSceneManager::currentSceneMode != Tutorial_Scene) return;
  if (const auto on_pop_up_done = std::exchange(OnOnboardingGoogleSignInSuccess, {})) on_pop_up_done(success);
}

// ---- in the tutorial and the settings

void PalvenorAuthentication::OnboardingGuestLoggin(const std::function<void(bool)>& on_done) {
  const bool is_online = PalvenorUtils::IsInternetAvailable();
  if (is_online) set_sign_in_state(Signin, GuestMode, 0, "");
  on_done(is_online);
}
void PalvenorAuthentication::PerformGoogleSignInpromptOnboarding(std::function<void(bool)> on_done) {
  if (!PalvenorUtils::IsInternetAvailable()) return on_done(false);
  set_sign_in_state(SignOut, NoMode, 0, "");  // clears the state of an earlier session
  OnOnboardingGoogleSignInSuccess = std::move(on_done);
  StartGooglePlaySignProcess();
}

void PalvenorAuthentication::undo_sign_in() {
  sign_in_state().Init();
  OnOnboardingGoogleSignInSuccess = {};
  firebaseUser.reset();
  account_ = {};
}

void PalvenorAuthentication::sign_out_and_restart() {
  set_sign_in_state(SignOut, NoMode, 0, "");
  sign_in_state().SaveSignInInformation();
  transitions().restart(false);
}
void PalvenorAuthentication::SetSigninFromSetting() {
  sign_in_state().SetIsPlayerSignInFromSetting(1);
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
