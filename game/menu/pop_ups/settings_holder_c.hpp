// The settings screen, and the settings that a match reads.
#pragma once
#include <array>
#include <memory>

#include "engine/engine.hpp"
#include "engine/ui/text_field.hpp"
#include "game/club/account/device_sign_in.hpp"
#include "game/core/preference.hpp"

namespace game {

class SettingsHolder_C : public Component {
 public:
  static Ref<SettingsHolder_C>& instance;  // exists from the start of the menu, also while the screen is closed

  // ---- usable without the screen
  static bool& isVFXOn;
  static int GraphicsSettingStatus();  // 0 high, 1 medium, 2 low
  static void GraphicsSettingStatus(int quality);
  static bool IncreamentalGraphicsStage();  // true if the next press lowers the quality
  static bool VisualEffects();
  static bool has_recovery_reminders();  // notifies when tired characters have recovered
  static bool has_reward_reminders();
  static bool& shouldShowSignOutInButton;
  static void ConformedSignOut();  // forgets the account on this device and restarts into the sign-in prompt

  // ---- the screen
  static inline const std::string nameEditCostKey = "nameEditCostIndex";
  std::array<int, 6> nameEditCost{0, 100, 200, 300, 400, 500};  // gems, by the number of previous changes
  std::array<std::string, 3> textForQuality{"HIGH", "MEDIUM", "LOW"};
  std::string reporterCode = "1234567890";  // opens the log when entered as a name
  // promised: hasUserClickedBackOnce and hasPlayerChangedName are never read
  bool isEditingName = false, hasUserClickedBackOnce = false, hasPlayerChangedName = false;

  Ref<Node> reporter, editName, gemsObjectForEditName, gemOfCost, audioPermObj;
  Ref<Label> defaultName, costForEditName, versionText, countryName, countrySource, rid, graphicsQualityText,
      signInButtonText, accountNote;
  Ref<TextField> newName;
  Ref<Picture> soundButton, recoveryTypeButton, rewardTypeButton, vfxButton;
  std::string spriteOn, spriteOff;
  Ref<Scroll> scrollRect;

  void PrepareToShowSettings();
  void ShowPlayerName(const std::string& name = "");  // empty: the stored name
  void ShowCountry();
  static bool IsPlayerSignedIn();
  static int GetEditNameIndex() { return AccountPreference<int>{nameEditCostKey}.get(); }

  void OnClickHighEndGraphicsCheck();
  void OnClickVFXCheck();
  void OnClickToggleSound();
  void OnClickRecoveryNotification();
  void OnClickRewardNotification();
  void OnClickEditName();  // first press: starts editing; second: submits
  void OnClickUpdateCountry();
  void OnClickGoogleLoginButton();
  void OnClickFacebookLogin();
  void OnClickFacebook();
  void OnClickInstagram();
  void OnClickRateUs();
  void OnClickPrivacyPolicy();
  void OnClickContactUs();
  void OnClickSupport();
  void OnClickCredits();
  void OpenAudioPerm();
  void OnClickPlayTutorial();
  void GoToDashboard() { CloseSettings(); }
  void CloseSettings();
  void ResetAllData();
  void ShowLoadingPanel();

  // ---- promised: the game itself calls none of these
  void RequestUpdateMyCountryInMainMenu();

  SCENE_CLASS(SettingsHolder_C)

 protected:
  void created() override;
  void enabled() override { UpdateEditNameUi(); }

 private:
  void show_stored_name() { ShowPlayerName(); }
  void show_country_source();
  void show_switches();
  void show_quality();
  void show_sign_in();
  void UpdateEditNameUi();
  void set_name_editing(bool is_editing);
  void UpdateName();
  static void on_name_reply(bool done, const std::string& name, int price);
  int editNameGemCost = 0;
  bool isSoundOn = true, isRecoveryNotifOn = true, isRewardNotifOn = true;
};

}  // namespace game
