// A chest in its slot: which one it is, how long it still takes, and the button that fits: start, open for gems, or
// take what is in it.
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
  Ref<Button> RewardClaimButton, RewardTypeButton, SkipTimeButton;  // take, start, open for gems
  Ref<Node> timerHolder;
  Ref<Label> timerText, durationText, chestTypeText, unlockCostText;
  Ref<Rect> tapRect;
  Ref<Button> watchAdButton;
  Ref<Node> watchButtonText;
  Ref<Rect> watchAdButtonRect;
  Ref<Picture> TimerStateBG;
  Ref<Node> timerStateShineEffect;
  std::vector<std::string> chestStateSprites;  // while another one's time runs, while its own does

  int ChestID = 0, ChestTypeIndex = 0;  // slot and type
  records::ChestType ChestType{};
  std::int64_t ChestOpenTime = -1;  // UTC in seconds; -1: not started
  bool isReadyToBeClaimed = false, isAdCoolDownTimerOn = false;

  void SetChestData(int slot, int type, std::int64_t openTime, const std::string& picture);
  static records::ChestType GetChestType(int number) {
    return records::ChestType(number >= 1 && number <= 8 ? number : 0);
  }
  int GetGemsRequiredForUnlock() const { return gemsRequiredForUnlock; }
  bool IsChestReadyToBeClaimed() const { return isReadyToBeClaimed; }
  void lower_price(int to);  // never raises it

  // ---- its states. One that is ready stays ready.
  void OnTimerActiveState();           // its time runs
  void OnNonActiveTimerActiveState();  // another one's does
  void OnTimerCompleted();             // it can be opened
  void OnTimerInActiveState();         // it can be started
  void UpdateStartTimerButtonState(bool on) { show(RewardTypeButton, on); }
  void UpdateSkipTimeButtonState(bool on) { show(SkipTimeButton, on); }
  void UpdateRewardClaimButtonState(bool on) { show(RewardClaimButton, on); }
  void UpdateTimerText(const std::string& left) { timerText->text = left; }

  // ---- the hint that it can be tapped
  void PlayTapAnimTween();
  void StopTapAnimTween() { tapTween.pause(); }

  // ---- an advert shortens its time, one every five minutes
  void CheckForWatchAdTimer();
  void ResumeChestAdsTimer();
  bool ShouldEnableAdButton() const { return advert_from(ChestID) < server_seconds(); }
  static std::int64_t advert_from(int slot);  // UTC in seconds
  static OfAccount<Secret> next_advert(int slot);
  void ShowWatchAdButton();
  void HideWatchAdButton();
  bool isTutorialOn() const;

  // ---- its buttons
  void ShowRewardTypePopup();
  void ClaimReward();
  void WatchAdToReduceTime();
  void GrantRewardLocally(int coins);  // shows what was in it, and goes

  // ---- promised: the game itself calls none of these
  void SetDefaultState() { OnTimerInActiveState(); }

  SCENE_CLASS(Chest_C)

 protected:
  void enabled() override;

 private:
  static void show(const Ref<Button>& button, bool on) { button->node().activate(on), button->usable = on; }
  void ShowRewardClaimPopUp(int coins);
  Routine SetWatchAdTimerText();
  int gemsRequiredForUnlock = 0;
  Tween tapTween, advertTween;
  Ref<Running> watchAddTimerReduction;
};

}  // namespace game
