/*
 * Runs the settings screen: it shows stored preferences, writes each change back at once, and
 * handles the player's name, country and account as well as links to other places.
 * PrepareToShowSettings() fills the screen, and the switch handlers store a value first and then
 * redraw from it. Changing the name takes the longest path, from OnClickEditName() through the
 * checks and the payment in UpdateName() to on_name_reply(), which stores the name or returns the
 * gems. A reply can arrive after the screen has gone, so the pending flag is static and the reply
 * checks instance before it touches the display.
 */
#include "game/menu/pop_ups/settings_holder_c.hpp"

#include <algorithm>

#include "engine/platform/device.hpp"
#include "engine/platform/microphone.hpp"
#include "engine/script/calls.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/device_sign_in.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/portrait/social_account.hpp"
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
static bool& is_name_pending = each_session();  // perhaps since an earlier menu
// Another name for the flag in the authentication code, not a copy, so a write through either one
// changes both.
bool& SettingsHolder_C::shouldShowSignOutInButton = Palvenor::PalvenorAuthentication::has_account;

SCENE_FIELDS(SettingsHolder_C, reporterCode, reporter, editName, gemsObjectForEditName, gemOfCost, audioPermObj,
             defaultName, costForEditName, versionText, countryName, countrySource, rid, graphicsQualityText,
             signInButtonText, accountNote, newName, soundButton, recoveryTypeButton, rewardTypeButton, vfxButton,
             spriteOn, spriteOff, scrollRect, &SettingsHolder_C::OnClickHighEndGraphicsCheck,
             &SettingsHolder_C::OnClickVFXCheck, &SettingsHolder_C::OnClickToggleSound,
             &SettingsHolder_C::OnClickRecoveryNotification, &SettingsHolder_C::OnClickRewardNotification,
             &SettingsHolder_C::OnClickEditName, &SettingsHolder_C::OnClickUpdateCountry,
             &SettingsHolder_C::OnClickGoogleLoginButton, &SettingsHolder_C::OnClickFacebookLogin,
             &SettingsHolder_C::OnClickFacebook, &SettingsHolder_C::OnClickInstagram, &SettingsHolder_C::OnClickRateUs,
             &SettingsHolder_C::OnClickPrivacyPolicy, &SettingsHolder_C::OnClickContactUs,
             &SettingsHolder_C::OnClickSupport, &SettingsHolder_C::OnClickCredits, &SettingsHolder_C::OpenAudioPerm,
             &SettingsHolder_C::OnClickPlayTutorial, &SettingsHolder_C::CloseSettings, &SettingsHolder_C::GoToDashboard,
             &SettingsHolder_C::ResetAllData)
SCRIPT_CALLS(SettingsHolder_C, &SettingsHolder_C::ConformedSignOut, &SettingsHolder_C::OnClickHighEndGraphicsCheck,
             &SettingsHolder_C::OnClickVFXCheck, &SettingsHolder_C::OnClickToggleSound,
             &SettingsHolder_C::OnClickRecoveryNotification, &SettingsHolder_C::OnClickRewardNotification,
             &SettingsHolder_C::OnClickEditName, &SettingsHolder_C::OnClickUpdateCountry,
             &SettingsHolder_C::OnClickGoogleLoginButton, &SettingsHolder_C::OnClickFacebookLogin,
             &SettingsHolder_C::OnClickCredits, &SettingsHolder_C::OpenAudioPerm,
             &SettingsHolder_C::OnClickPlayTutorial, &SettingsHolder_C::IsPlayerSignedIn,
             &SettingsHolder_C::GetEditNameIndex, &SettingsHolder_C::CloseSettings)

namespace {
using Config = PalvenorConfig;

const char* on_off(bool on) { return on ? "on" : "off"; }
// Saves at once, so a setting isn't lost if the game is closed right after the tap. Other
// preferences set just before are saved along with it.
void store(const DevicePreference<int>& setting, int value) {
  setting.set(value);
  preferences::save();
}
// Goes by the recorded result of the sign-in at startup, whereas IsPlayerSignedIn() looks at the
// current user object. A sign-in in a different mode counts as not signed in here, and
// playerAuthInfo may be null, so it is tested before use.
bool is_signed_in_with_account() {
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
  // The field's limits come from records, as does the check in UpdateName(), so typing and
  // checking are based on the same rules.
  newName->refused = records::forbidden_characters;
  newName->longest = records::max_name_letters;
}

void SettingsHolder_C::PrepareToShowSettings() {
  hasUserClickedBackOnce = hasPlayerChangedName = false;
  ShowCountry();
  // Must follow ShowCountry(), which leaves a note that the country was found just now. That would
  // be untrue when the screen has merely been opened.
  show_country_source();
  ShowPlayerName();
  // Also discards a name left half typed at the last visit.
  set_name_editing(false);
  // Read here because show_switches() rereads the other three switches but draws this one from the
  // shared flag.
  isVFXOn = VisualEffects();
  show_switches();
  show_quality();
  show_sign_in();
  versionText->text = "Version " + device::app_version();
  rid->text = "Your Player ID : " + std::to_string(PlayerDataInfo::GetRid());
  scrollRect->position({0, 1});
  // The microphone entry appears only if the game has voice chat and the permission is still
  // missing. It is checked at each opening, so it is gone at the next one after the player has
  // agreed.
  audioPermObj->activate(Config::Voice_Chat_Enable && !device::microphone_allowed());
}

void SettingsHolder_C::show_switches() {
  // Rereading the stored values here means that a handler only has to store its change and call
  // this method. Handlers that report the new state afterwards rely on these members being fresh.
  isSoundOn = PalvSoundManager::is_on();
  isRecoveryNotifOn = has_recovery_reminders();
  isRewardNotifOn = has_reward_reminders();
  const auto show = [&](Picture& button, bool is_on) { button.picture = is_on ? spriteOn : spriteOff; };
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
// Quality runs from 0 for high through 1 for medium to 2 for low, so a larger number means a
// plainer picture.
void SettingsHolder_C::GraphicsSettingStatus(int quality) { store({Config::HIGH_END_GRAPHICS}, quality); }
bool SettingsHolder_C::IncreamentalGraphicsStage() {
  // The direction of the quality button: 1 means the next tap lowers the quality, other values
  // mean it raises it. A missing value reads as 1, so a new player starts by lowering.
  return DevicePreference<int>{Config::HIGH_END_GRAPHICS_STAGE}.get(1) == 1;
}
bool SettingsHolder_C::VisualEffects() { return has_visual_effects(); }

void SettingsHolder_C::show_quality() {
  const int quality = GraphicsSettingStatus();
  // A stored value outside 0 to 2 shows the text of entry 0 and can't index past the table.
  graphicsQualityText->text = textForQuality[quality == 1 || quality == 2 ? std::size_t(quality) : 0];
}

// Cycles through high, medium, low, medium, high and so on.
void SettingsHolder_C::OnClickHighEndGraphicsCheck() {
  // Starting at 0 and lowering, taps give 1 and then 2, where the direction flips; the next ones
  // give 1 and then 0, where it flips back.
  const bool is_lowering = IncreamentalGraphicsStage();
  const int next = GraphicsSettingStatus() + (is_lowering ? 1 : -1);
  // Rejects stored values that don't fit together. Quality 2 with the lowering direction, for
  // example, would give 3, which is past the end of names.
  if (next < 0 || next > 2 || (!is_lowering && next == 2)) return;
  // Direction and quality are saved together. With only one of them stored, the button could get stuck.
  if (next == (is_lowering ? 2 : 0)) DevicePreference<int>{Config::HIGH_END_GRAPHICS_STAGE}.set(!is_lowering);
  // This goes through store(), whose save also writes the direction set just above.
  GraphicsSettingStatus(next);
  constexpr std::array names{"high", "medium", "low"};
  AllAnalyticsManager::EventGraphicsSetting(names[std::size_t(next)]);
  show_quality();
}

void SettingsHolder_C::OnClickVFXCheck() {
  isVFXOn = !isVFXOn;
  // The flag itself has to be flipped before this, because show_switches() doesn't reread it from
  // storage.
  store({Config::VFX}, isVFXOn);
  AllAnalyticsManager::EventSpecialEffects(on_off(isVFXOn));
  show_switches();
}

void SettingsHolder_C::OnClickToggleSound() {
  store({Config::SOUND_ON}, !PalvSoundManager::is_on());
  show_switches();
  // Comes after the new value is stored, so the sound manager finds the current setting. If there
  // is no manager yet, the setting is still kept.
  if (PalvSoundManager::instance) PalvSoundManager::instance->CheckVolumeStatus();
  AllAnalyticsManager::EventOnSOund(on_off(isSoundOn));
}

// Both kinds of reminder are on until the player turns them off, because a missing value reads as
// 1.
bool SettingsHolder_C::has_recovery_reminders() { return DevicePreference<int>{Config::RECOVRY_NOTIF_ON}.get(1) == 1; }
bool SettingsHolder_C::has_reward_reminders() { return DevicePreference<int>{Config::REWARD_NOTIF_ON}.get(1) == 1; }
void SettingsHolder_C::OnClickRecoveryNotification() {
  // Flips the member, which matches the stored value since the last show_switches(). The call
  // below brings the two together again.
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
  // Players choose their names, so tags are escaped and appear as plain characters instead of
  // formatting the label. An empty argument stands for the stored name.
  defaultName->text = escape_tags(name.empty() ? PlayerDataInfo::GetUserName() : name);
}

void SettingsHolder_C::UpdateEditNameUi() {
  const int changes = PlayerDataInfo::GetNumberOfTimeModifiedName();
  // The price depends on how many changes were made before, and the last entry holds for all
  // further ones. With three prices, a player with seven changes pays the one at index 2. The
  // table must not be empty, or the upper limit would fall below the lower one.
  editNameGemCost = nameEditCost[std::size_t(std::clamp(changes, 0, int(nameEditCost.size()) - 1))];
  gemOfCost->activate(editNameGemCost > 0);
  costForEditName->text = editNameGemCost < 1 ? "FREE" : std::to_string(editNameGemCost);
}

void SettingsHolder_C::set_name_editing(bool is_editing) {
  isEditingName = is_editing;
  editName->activate(is_editing);
  gemsObjectForEditName->activate(!is_editing);
  defaultName->node().activate(!is_editing);
  // Clears the field both on entering and on leaving, so whoever needs the typed name must read it
  // before calling this.
  newName->set("");
  if (is_editing) newName->take_focus();
}

void SettingsHolder_C::OnClickEditName() {
  // One button both opens the field and submits the name. While a request is unanswered it does
  // nothing, even in a menu that was built after the request was sent.
  if (is_name_pending) return;
  if (isEditingName) return UpdateName();
  AnalyticsManager::RecordAnalyticsEventWithUserProperties("update_name_click");
  set_name_editing(true);
}

void SettingsHolder_C::UpdateName() {
  // A copy, because every way out of here empties the field while the name may still be needed.
  const std::string name = newName->text;
  // The parameter is generic because some refusals show a text and others a predefined message
  // type.
  const auto refuse = [&](auto toast) {
    set_name_editing(false);
    ShowToast::ShowToastToUser(toast);
  };
  if (PalvProfanityManager::IsBadWord(name)) return refuse("Invalid Username!");
  // An empty name or one made of spaces cancels the edit without a message.
  if (name.find_first_not_of(' ') == name.npos) return set_name_editing(false);
  // The request joins a counter and the name with this character, so a name containing it would
  // make the message ambiguous.
  if (name.find('%') != name.npos) return refuse(ToastMessageType::ILLEGAL_CHAR);
  if (!records::is_player_name(name)) return refuse("Invalid Username!");
  // Entering reporterCode as a name shows the reporter and turns on the engine log; the name stays
  // as it is. This comes before the payment, so it costs nothing, but the code has to pass the
  // name checks above.
  if (name == reporterCode) {
    set_name_editing(false);
    reporter->activate(true);
    engine_log_enabled() = true;
    return;
  }
  // Kept in a local, because UpdateEditNameUi() may change the member before the reply arrives.
  const int price = editNameGemCost;
  // Shared between the payment callback and the reply. If the payment is refused while the name
  // request is still on its way, the reply sees 0 and doesn't return the same gems twice.
  const auto paid_gems = std::make_shared<int>(price);  // 0 after a refused price has been refunded
  if (price > 0 &&
      !ResourceChecker_C::CanTakeResource(ResourceType::GEM, price, true, {}, [paid_gems] { *paid_gems = 0; }))
    return set_name_editing(false);
  is_name_pending = true;
  ShowLoadingPanel();
  // Booked as spending now. If the name is refused, on_name_reply() books the same amount as
  // income, so that -50 and +50 cancel out.
  PalvenorAnalyticsCurrencyTracker::UpdateGems("change_username", -price, true);
  // Two callbacks can end the edit, and the first one wins: std::exchange sets the flag and
  // returns its old value, so later calls leave at once. The flag is held by shared pointer
  // because each copy of the lambda must see the same one.
  const SafeCallback<bool> end_editing{this, [this, has_ended = std::make_shared<bool>()](bool done) {
                                         if (std::exchange(*has_ended, true)) return;
                                         set_name_editing(false);
                                         if (Loading::instance) Loading::instance->HideLoading();
                                         if (!done) ShowToast::ShowToastToUser(ToastMessageType::NETWORK_ERROR);
                                       }};
  // Sends the number of this change, not of the earlier ones. A player with one change behind them
  // who picks Star sends 2%Star.
  PalvenorApiWrapper::API.UserInfo
      .RequestUpdateName(std::to_string(PlayerDataInfo::GetNumberOfTimeModifiedName() + 1) + "%" + name)
      .until_answered([=] { end_editing(false); })
      .OnReceiveStringResponse([=](bool done, auto&&...) {
        // Only the display is limited to one ending. An answer that comes after the edit has
        // closed with an error still reaches on_name_reply(), which stores the name or returns the
        // gems.
        end_editing(done);
        on_name_reply(done, name, *paid_gems);
      });
}

void SettingsHolder_C::on_name_reply(bool done, const std::string& name, int price) {
  // Cleared before the result is examined, so the player can try again after a failure as well.
  is_name_pending = false;
  if (!done) {
    // The change was free, or the payment has already been given back.
    if (price < 1) return;
    ResourceChecker_C::ClaimResourceWithServerUpdate(ResourceType::GEM, price);
    return PalvenorAnalyticsCurrencyTracker::UpdateGems("change_username", price, true);
  }
  // Counted only after success, so a failed attempt doesn't raise the next price. It has to come
  // before UpdateEditNameUi() below, which works out that price from the count.
  PlayerDataInfo::SetNumberOfTimeChangedName(PlayerDataInfo::GetNumberOfTimeModifiedName() + 1);
  PlayerDataInfo::DidPlayerChangedName("true");
  // Two forms are kept: the name as typed, and one without special characters as the user name.
  PlayerDataInfo::playerNameWithSpecialCharacter = name;
  PlayerDataInfo::SetUserName(PlayerDataInfo::GetPlayerNameWithoutSpecialCharacter(name));
  UserPropertiesAnalyticsManager::SetUserName();
  AccountPreference<int>{nameEditCostKey}.set(GetEditNameIndex() + 1);
  preferences::save();
  if (ProfileHolder_C::instance) ProfileHolder_C::instance->Init();
  // The data above is updated even if the settings screen has gone; only the display needs it.
  if (instance) {
    instance->hasPlayerChangedName = true;
    instance->ShowPlayerName();
    instance->UpdateEditNameUi();
  }
  AnalyticsManager::RecordAnalyticsEventWithUserProperties("update_name_completed");
}

// ---- the country

void SettingsHolder_C::ShowCountry() {
  // Uses IN as long as no country has been stored.
  const auto code = PlayerPrefsKeys::MY_COUNTRY.get("IN");
  countryName->text = "Current: " + AssetProvider::Instance->globalScriptable.countryData.GetCountryName(code);
  countrySource->text = "Country, found again just now";
  punch_scale(&countryName->node(), {0.08f, 0.08f, 0}, 0.4, 3, 0.6f).real_time();
}
void SettingsHolder_C::OnClickUpdateCountry() {
  countrySource->text = "Finding your country";
  MaintainenceHandler::GetMyCountryAgain();
  // After this delay the note returns to its usual text, whether or not a country was found.
  after(5, {this, &SettingsHolder_C::show_country_source}, replace);
}
void SettingsHolder_C::show_country_source() { countrySource->text = "Country, found automatically"; }
void SettingsHolder_C::RequestUpdateMyCountryInMainMenu() { MainMenuStarter::RequestUpdateMyCountry(); }

// ---- the account

void SettingsHolder_C::show_sign_in() {
  const bool is_signed_in = is_signed_in_with_account();
  signInButtonText->text = is_signed_in ? "Sign Out" : "Sign In";
  accountNote->text = is_signed_in ? "Signed in" : "Signing in restarts the game";
}

bool SettingsHolder_C::IsPlayerSignedIn() {
  // More than a query: the result is also written to PlayerDataInfo. Without a controller the
  // player counts as signed out.
  const auto controller = Palvenor::PalvenorAuthentication::instance;
  const bool is_signed_in = controller && controller->firebaseUser;
  PlayerDataInfo::IsPlayerSignedIn(is_signed_in);
  return is_signed_in;
}

void SettingsHolder_C::OnClickGoogleLoginButton() {
  AllAnalyticsManager::EventGoogleSignIn("settings");
  // The same button serves both directions. For a signed-in player it only opens the confirmation;
  // the sign-out itself is in ConformedSignOut().
  if (is_signed_in_with_account()) {
    if (SignOutConfirmation_C::instance) SignOutConfirmation_C::instance->ShowSignOutConfirmationPanel();
    return;
  }
  ShowLoadingPanel();
  if (const auto controller = Palvenor::PalvenorAuthentication::instance) controller->SetSigninFromSetting();
}

void SettingsHolder_C::ConformedSignOut() {
  const auto controller = Palvenor::PalvenorAuthentication::instance;
  if (!controller) return;
  // The local user, the stored id and the device's sign-in are cleared only if there is a user.
  // Calling this again therefore skips that part, but still tells the controller.
  if (controller->firebaseUser) {
    controller->firebaseUser.reset();
    PlayerDataInfo::SetUserPlayerId("");
    shouldShowSignOutInButton = false;
    identity::sign_out();
  }
  controller->SetSignOutFromSetting();
  // The button's text depends on the sign-in state, so it is refreshed last, and only if the
  // screen exists.
  if (instance) instance->show_sign_in();
}

void SettingsHolder_C::ResetAllData() {
  // The confirmation component does the resetting; without it the button has no effect.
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
  // If the pop-up doesn't open, the view isn't switched and no event is recorded.
  if (!open_pop_up("Credits")) return;
  show_view("MainMenu", "CreditsFlow");
  AllAnalyticsManager::EventCreditsClick();
}
void SettingsHolder_C::OpenAudioPerm() { NavigationManager::instance->OpenAudioPermission(); }
// The tutorial belongs to the dashboard, which must exist when this is called.
void SettingsHolder_C::OnClickPlayTutorial() { Dashboard_C::instance->StartTutorialFromSettingsPanel(); }

}  // namespace game
