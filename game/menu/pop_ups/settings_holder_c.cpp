#include "game/menu/pop_ups/settings_holder_c.hpp"

#include "engine/platform/device.hpp"
#include "engine/platform/microphone.hpp"
#include "engine/script/calls.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/device_sign_in.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/badges/social_account.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/club/reports/currency_tracker.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/asset_provider.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/game_log.hpp"
#include "game/core/graphics.hpp"
#include "game/core/preference.hpp"
#include "game/core/sounds.hpp"
#include "game/core/widgets/forbidden_words.hpp"
#include "game/core/widgets/loading.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/core/widgets/web_page.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/main_menu_starter.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/pop_ups/sign_out_confirmation_c.hpp"
#include "game/menu/social/profile_holder_c.hpp"
#include "records/player_name.hpp"

namespace game {

Ref<SettingsHolder_C>& SettingsHolder_C::instance = initially();
bool& SettingsHolder_C::isVFXOn = each_session(true);
bool& SettingsHolder_C::shouldShowSignOutInButton = Palvenor::PalvenorAuthentication::has_account;

using Settings = SettingsHolder_C;
SCENE_FIELDS(SettingsHolder_C, reporterCode, reporter, editName, gemsObjectForEditName, gemOfCost, audioPermObj,
             defaultName, costForEditName, versionText, countryName, countrySource, rid, graphicsQualityText,
             signInButtonText, accountNote, newName, soundButton, recoveryTypeButton, rewardTypeButton, vfxButton,
             spriteOn, spriteOff, scrollRect, &Settings::OnClickHighEndGraphicsCheck, &Settings::OnClickVFXCheck,
             &Settings::OnClickToggleSound, &Settings::OnClickRecoveryNotification,
             &Settings::OnClickRewardNotification, &Settings::OnClickEditName, &Settings::OnClickUpdateCountry,
             &Settings::OnClickGoogleLoginButton, &Settings::OnClickFacebookLogin, &Settings::OnClickFacebook,
             &Settings::OnClickInstagram, &Settings::OnClickRateUs, &Settings::OnClickPrivacyPolicy,
             &Settings::OnClickContactUs, &Settings::OnClickSupport, &Settings::OnClickCredits,
             &Settings::OpenAudioPerm, &Settings::OnClickPlayTutorial, &Settings::CloseSettings,
             &Settings::GoToDashboard, &Settings::ResetAllData)
SCRIPT_CALLS(SettingsHolder_C, &Settings::ConformedSignOut, &Settings::OnClickHighEndGraphicsCheck,
             &Settings::OnClickVFXCheck, &Settings::OnClickToggleSound, &Settings::OnClickRecoveryNotification,
             &Settings::OnClickRewardNotification, &Settings::OnClickEditName, &Settings::OnClickUpdateCountry,
             &Settings::OnClickGoogleLoginButton, &Settings::OnClickFacebookLogin, &Settings::OnClickCredits,
             &Settings::OpenAudioPerm, &Settings::OnClickPlayTutorial, &Settings::IsPlayerSignedIn,
             &Settings::GetEditNameIndex, &Settings::CloseSettings)

namespace {
using Config = PalvenorConfig;

const char* on_off(bool on) { return on ? "on" : "off"; }
void store(const OfDevice<int>& setting, int value) {
  setting.set(value);
  preferences::save();
}
bool signed_in_with_account() {
  const auto& state = Palvenor::PalvenorAuthentication::startupSignInIinformation;
  return state.signInStatus == Palvenor::SignInAuth::Signin && state.playerAuthInfo &&
         state.playerAuthInfo->SignInMode == Palvenor::SignInAuth::GoogleSigninMode;
}
}  // namespace

// ---- opening

void SettingsHolder_C::created() {
  instance = this;
  PlayerDataInfo::name_changed += {this, &SettingsHolder_C::show_stored_name};
  isVFXOn = VisualEffects();
  newName->refused = records::never_in_names;
  newName->longest = records::longest_name;
}

void SettingsHolder_C::PrepareToShowSettings() {
  hasUserClickedBackOnce = hasPlayerChangedName = false;
  ShowCountry();
  say_whence_country();
  ShowPlayerName();
  edit_name(false);
  isVFXOn = VisualEffects();
  show_switches();
  show_quality();
  show_sign_in();
  versionText->text = "Version " + device::app_version();
  rid->text = "Your Player ID : " + std::to_string(PlayerDataInfo::GetRid());
  scrollRect->position({0, 1});
  audioPermObj->activate(Config::Voice_Chat_Enable && !device::microphone_allowed());
}

void SettingsHolder_C::show_switches() {
  isSoundOn = PalvSoundManager::is_on();
  isRecoveryNotifOn = reminds_of_the_tired();
  isRewardNotifOn = reminds_of_rewards();
  const auto show = [&](Picture& button, bool on) { button.picture = on ? spriteOn : spriteOff; };
  show(*soundButton, isSoundOn);
  show(*recoveryTypeButton, isRecoveryNotifOn);
  show(*rewardTypeButton, isRewardNotifOn);
  show(*vfxButton, isVFXOn);
}

void SettingsHolder_C::CloseSettings() {
  hasUserClickedBackOnce = true;
  NavigationManager::instance->GoToDashboard();
}

// ---- picture and sound

int SettingsHolder_C::GraphicsSettingStatus() { return graphics_quality(); }
void SettingsHolder_C::GraphicsSettingStatus(int quality) { store({Config::HIGH_END_GRAPHICS}, quality); }
bool SettingsHolder_C::IncreamentalGraphicsStage() {
  return OfDevice<int>{Config::HIGH_END_GRAPHICS_STAGE}.get(1) == 1;
}
bool SettingsHolder_C::VisualEffects() { return visual_effects(); }

void SettingsHolder_C::show_quality() {
  const int quality = GraphicsSettingStatus();
  graphicsQualityText->text = textForQuality[quality == 1 || quality == 2 ? std::size_t(quality) : 0];
}

// Cycles through high, medium, low, medium, high and so on.
void SettingsHolder_C::OnClickHighEndGraphicsCheck() {
  const bool down = IncreamentalGraphicsStage();
  const int next = GraphicsSettingStatus() + (down ? 1 : -1);
  if (next < 0 || next > 2 || (!down && next == 2)) return;
  // Direction and quality are saved together. With only one of them stored, the button could get stuck.
  if (next == (down ? 2 : 0)) OfDevice<int>{Config::HIGH_END_GRAPHICS_STAGE}.set(!down);
  GraphicsSettingStatus(next);
  constexpr std::array names{"high", "medium", "low"};
  AllAnalyticsManager::EventGraphicsSetting(names[std::size_t(next)]);
  show_quality();
}

void SettingsHolder_C::OnClickVFXCheck() {
  isVFXOn = !isVFXOn;
  store({Config::VFX}, isVFXOn);
  AllAnalyticsManager::EventSpecialEffects(on_off(isVFXOn));
  show_switches();
}

void SettingsHolder_C::OnClickToggleSound() {
  store({Config::SOUND_ON}, !PalvSoundManager::is_on());
  show_switches();
  if (PalvSoundManager::instance) PalvSoundManager::instance->CheckVolumeStatus();
  AllAnalyticsManager::EventOnSOund(on_off(isSoundOn));
}

bool SettingsHolder_C::reminds_of_the_tired() { return OfDevice<int>{Config::RECOVRY_NOTIF_ON}.get(1) == 1; }
bool SettingsHolder_C::reminds_of_rewards() { return OfDevice<int>{Config::REWARD_NOTIF_ON}.get(1) == 1; }
void SettingsHolder_C::OnClickRecoveryNotification() {
  store({Config::RECOVRY_NOTIF_ON}, !isRecoveryNotifOn);
  show_switches();
}
void SettingsHolder_C::OnClickRewardNotification() {
  store({Config::REWARD_NOTIF_ON}, !isRewardNotifOn);
  show_switches();
  AllAnalyticsManager::EventRewardsNotif(on_off(isRewardNotifOn));
}

// ---- the name

void SettingsHolder_C::ShowPlayerName(const std::string& name) {
  defaultName->text = plain(name.empty() ? PlayerDataInfo::GetUserName() : name);
}

void SettingsHolder_C::UpdateEditNameUi() {
  const int changes = PlayerDataInfo::GetNumberOfTimeModifiedName();
  editNameGemCost = nameEditCost[std::size_t(std::clamp(changes, 0, int(nameEditCost.size()) - 1))];
  gemOfCost->activate(editNameGemCost > 0);
  costForEditName->text = editNameGemCost < 1 ? "FREE" : std::to_string(editNameGemCost);
}

void SettingsHolder_C::edit_name(bool on) {
  isEditingName = on;
  editName->activate(on);
  gemsObjectForEditName->activate(!on);
  defaultName->node().activate(!on);
  newName->set("");
  if (on) newName->begin();
}

void SettingsHolder_C::OnClickEditName() {
  if (is_name_on_its_way_) return;
  if (isEditingName) return UpdateName();
  AnalyticsManager::RecordAnalyticsEventWithUserProperties("update_name_click");
  edit_name(true);
}

void SettingsHolder_C::UpdateName() {
  const std::string name = newName->text;
  if (PalvProfanityManager::IsBadWord(name)) {
    edit_name(false);
    return ShowToast::ShowToastToUser("Invalid Username!");
  }
  if (name.find_first_not_of(' ') == name.npos) return edit_name(false);
  if (name.find('%') != name.npos) {
    edit_name(false);
    return ShowToast::ShowToastToUser(ToastMessageType::ILLEGAL_CHAR, ToastMessageStatus::ENABLE);
  }
  if (name == reporterCode) {
    edit_name(false);
    reporter->activate(true);
    engine_log_enabled() = true;
    return;
  }
  const int price = editNameGemCost;
  const auto paid = std::make_shared<int>(price);  // 0 after a refused price has been refunded
  if (price > 0 && !ResourceChecker_C::CanTakeResource(ResourceType::GEM, price, true, {}, [paid] { *paid = 0; }))
    return edit_name(false);
  is_name_on_its_way_ = true;
  ShowLoadingPanel();
  PalvenorAnalyticsCurrencyTracker::UpdateGems("change_username", -price, true);
  ask_for_name(PlayerDataInfo::GetNumberOfTimeModifiedName() + 1, name, paid, true);
}

// The server ignores a repeated request with the same number. So a request that timed out is sent again until an answer
// comes, and the player gets either the name or the price back.
void SettingsHolder_C::ask_for_name(int number, const std::string& name, const std::shared_ptr<int>& paid,
                                    bool shows_progress) {
  const auto answered = [=, this](bool done, const std::string&, ErrorType, const std::string& error) {
    if (shows_progress) {
      edit_name(false);
      if (Loading::instance) Loading::instance->HideLoading();
      if (!done) ShowToast::ShowToastToUser(ToastMessageType::NETWORK_ERROR, ToastMessageStatus::ENABLE);
    }
    if (!done && error == "Timeout") return ask_for_name(number, name, paid, false);
    name_answered(done, name, *paid);
  };
  PalvenorApiWrapper::API.UserInfo.RequestUpdateName(std::to_string(number) + "%" + name)
      .OnReceiveStringResponse({this, answered});
}

void SettingsHolder_C::name_answered(bool done, const std::string& name, int price) {
  is_name_on_its_way_ = false;
  if (!done) {
    if (price < 1) return;
    ResourceChecker_C::ClaimResourceWithServerUpdate(ResourceType::GEM, price);
    return PalvenorAnalyticsCurrencyTracker::UpdateGems("change_username", price, true);
  }
  PlayerDataInfo::SetNumberOfTimeChangedName(PlayerDataInfo::GetNumberOfTimeModifiedName() + 1);
  PlayerDataInfo::DidPlayerChangedName("true");
  PlayerDataInfo::playerNameWithSpecialCharacter = name;
  PlayerDataInfo::SetUserName(PlayerDataInfo::GetPlayerNameWithoutSpecialCharacter(name));
  UserPropertiesAnalyticsManager::SetUserName();
  ShowPlayerName();
  if (ProfileHolder_C::instance) ProfileHolder_C::instance->Init();
  hasPlayerChangedName = true;
  OfAccount<int>{nameEditCostKey}.set(GetEditNameIndex() + 1);
  preferences::save();
  UpdateEditNameUi();
  AnalyticsManager::RecordAnalyticsEventWithUserProperties("update_name_completed");
}

// ---- the country

void SettingsHolder_C::ShowCountry() {
  const auto code = PlayerPrefsKeys::MY_COUNTRY.get("IN");
  countryName->text = "Current: " + AssetProvider::Instance->globalScriptable.countryData.GetCountryName(code);
  countrySource->text = "Country, found again just now";
  punch_scale(&countryName->node(), {0.08f, 0.08f, 0}, 0.4, 3, 0.6f).real_time();
}
void SettingsHolder_C::OnClickUpdateCountry() {
  countrySource->text = "Finding your country";
  MaintainenceHandler::GetMyCountryAgain();
  after(5, {this, &SettingsHolder_C::say_whence_country}, replace);
}
void SettingsHolder_C::say_whence_country() { countrySource->text = "Country, found automatically"; }
void SettingsHolder_C::RequestUpdateMyCountryInMainMenu() { MainMenuStarter::RequestUpdateMyCountry(); }

// ---- the account

void SettingsHolder_C::show_sign_in() {
  const bool signed_in = signed_in_with_account();
  signInButtonText->text = signed_in ? "Sign Out" : "Sign In";
  accountNote->text = signed_in ? "Signed in" : "Signing in restarts the game";
}

bool SettingsHolder_C::IsPlayerSignedIn() {
  const auto controller = Palvenor::PalvenorAuthentication::instance;
  const bool signed_in = controller && controller->firebaseUser;
  PlayerDataInfo::IsPlayerSignedIn(signed_in);
  return signed_in;
}

void SettingsHolder_C::OnClickGoogleLoginButton() {
  AllAnalyticsManager::EventGoogleSignIn("settings");
  if (signed_in_with_account()) {
    if (SignOutConfirmation_C::instance) SignOutConfirmation_C::instance->ShowSignOutConfirmationPanel();
    return;
  }
  ShowLoadingPanel();
  if (const auto controller = Palvenor::PalvenorAuthentication::instance) controller->SetSigninFromSetting();
}

void SettingsHolder_C::ConformedSignOut() {
  const auto controller = Palvenor::PalvenorAuthentication::instance;
  if (!controller) return;
  if (controller->firebaseUser) {
    controller->firebaseUser.reset();
    PlayerDataInfo::SetUserPlayerId("");
    shouldShowSignOutInButton = false;
    identity::sign_out();
  }
  controller->SetSignOutFromSetting();
  if (instance) instance->show_sign_in();
}

void SettingsHolder_C::ResetAllData() {
  if (SignOutConfirmation_C::instance) SignOutConfirmation_C::instance->ResetAllPlayerData();
}
void SettingsHolder_C::ShowLoadingPanel() {
  if (Loading::instance) Loading::instance->ShowLoading();
}

// ---- links to other places

void SettingsHolder_C::OnClickFacebookLogin() {
  AllAnalyticsManager::EventFacebookSignIn("settings");
  if (FbManager_C::Instance) FbManager_C::Instance->LoginOrLogout();
}
void SettingsHolder_C::OnClickFacebook() {
  AllAnalyticsManager::EventFacebookPageOpen();
  open_web_page(Config::FB_PALVENOR);
}
void SettingsHolder_C::OnClickInstagram() {
  AllAnalyticsManager::EventInstaPageOpen();
  open_web_page(Config::INSTAGRAM_PALVENOR);
}
void SettingsHolder_C::OnClickRateUs() {
  AllAnalyticsManager::EventRateUS();
  open_web_page(Config::PLAYSTORE_URL);
}
void SettingsHolder_C::OnClickPrivacyPolicy() {
  AllAnalyticsManager::EventPrivacyPolicy();
  open_web_page(Config::WEBSITE_URL);
}
void SettingsHolder_C::OnClickContactUs() {
  AllAnalyticsManager::EventContactUsClick();
  open_mail("ContactUs: ");
}
void SettingsHolder_C::OnClickSupport() { open_mail("Support: "); }
void SettingsHolder_C::OnClickCredits() {
  if (!open_pop_up("Credits")) return;
  show_view("MainMenu", "CreditsFlow");
  AllAnalyticsManager::EventCreditsClick();
}
void SettingsHolder_C::OpenAudioPerm() { NavigationManager::instance->OpenAudioPermission(); }
void SettingsHolder_C::OnClickPlayTutorial() { Dashboard_C::instance->StartTutorialFromSettingsPanel(); }

}  // namespace game
