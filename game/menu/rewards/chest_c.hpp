// A chest in its slot: its type, its remaining time, and the button for its state: start, open for gems, or collect.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/preference.hpp"
#include "records/data_for_gacha.hpp"

namespace game {

class Chest_C : public Component {
 public:
  std::vector<Ref<Picture>> chestTypeIcons;
  Ref<Button> RewardClaimButton, RewardTypeButton, SkipTimeButton;  // collect, start, open for gems
  Ref<Node> timerHolder;
  Ref<Label> timerText, durationText, chestTypeText, unlockCostText;
  Ref<Rect> tapRect;
  Ref<Button> watchAdButton;
  Ref<Node> watchButtonText;
  Ref<Rect> watchAdButtonRect;
  Ref<Picture> TimerStateBG;
  Ref<Node> timerStateShineEffect;
  std::vector<std::string> chestStateSprites;  // another chest's timer is running; its own timer is running

  int ChestID = 0, ChestTypeIndex = 0;  // slot and type
  records::ChestType ChestType{};
  std::int64_t ChestOpenTime = -1;  // UTC, in seconds; -1: not started
  bool isReadyToBeClaimed = false, isAdCoolDownTimerOn = false;

  void SetChestData(int slot, int type, std::int64_t openTime, const std::string& picture);
  static records::ChestType GetChestType(int number) {
    return records::ChestType(number >= 1 && number <= 8 ? number : 0);
  }
  // The free and the first chest. All others open in hours, and adverts shorten their time.
  static bool opens_in_seconds(int type) {
    return type == int(records::ChestType::FREE) || type == int(records::ChestType::TRAINER);
  }
  int GetGemsRequiredForUnlock() const { return gemsRequiredForUnlock; }
  bool IsChestReadyToBeClaimed() const { return isReadyToBeClaimed; }
  void lower_price(int max_price);  // does nothing if the price is lower already

  // ---- states. A chest that is ready stays ready.
  void OnTimerActiveState();           // its timer is running
  void OnNonActiveTimerActiveState();  // another chest's timer is running
  void OnTimerCompleted();             // ready to open
  void OnTimerInActiveState();         // ready to start
  void UpdateStartTimerButtonState(bool on) { show_button(RewardTypeButton, on); }
  void UpdateSkipTimeButtonState(bool on) { show_button(SkipTimeButton, on); }
  void UpdateRewardClaimButtonState(bool on) { show_button(RewardClaimButton, on); }
  void UpdateTimerText(const std::string& time_left) { timerText->text = time_left; }

  // ---- the hint that the chest can be tapped
  void PlayTapAnimTween();
  void StopTapAnimTween() { tapTween.pause(); }

  // ---- an advert shortens the time; one every five minutes
  void CheckForWatchAdTimer();
  void ResumeChestAdsTimer();
  bool ShouldEnableAdButton() const { return next_advert_time(ChestID) < server_seconds(); }
  static std::int64_t next_advert_time(int slot);  // UTC, in seconds
  static AccountPreference<Secret> stored_advert_time(int slot);
  void ShowWatchAdButton();
  void HideWatchAdButton();
  bool isTutorialOn() const;

  // ---- buttons
  void ShowRewardTypePopup();
  void ClaimReward();
  void WatchAdToReduceTime();
  void GrantRewardLocally(int coins);  // shows the contents and removes the chest

  // ---- promised: the game itself calls none of these
  void SetDefaultState() { OnTimerInActiveState(); }

  SCENE_CLASS(Chest_C)

 protected:
  void enabled() override;

 private:
  static void show_button(const Ref<Button>& button, bool is_shown) {
    button->node().activate(is_shown);
    button->usable = is_shown;
  }
  void show_only(const Ref<Button>& button) {
    UpdateStartTimerButtonState(button == RewardTypeButton);
    UpdateSkipTimeButtonState(button == SkipTimeButton);
    UpdateRewardClaimButtonState(button == RewardClaimButton);
  }
  void ShowRewardClaimPopUp(int coins);
  Routine SetWatchAdTimerText();
  int gemsRequiredForUnlock = 0;
  Tween tapTween, advertTween;
  Ref<RunningRoutine> watchAddTimerReduction;
};

}  // namespace game
