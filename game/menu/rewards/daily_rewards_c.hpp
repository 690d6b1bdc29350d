// The calendar of thirty days, with one reward a day. The master server advances it, and the rewards come as a chest.
#pragma once
#include <vector>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/date_time.hpp"

namespace game {

class DailyRewardPrefab_C : public Component {
 public:
  Ref<Label> DayText, rewardTypeText;
  Ref<Button> button;
  Ref<Node> collectedImage, lockedImage;
  Ref<Picture> logo;
  int DayID = 0, itemID = 0;

  void SetDataForDailyRewardPrefabs(int day);
  void HighlightDayToUnlock(int day, int dayToUnlock);
  void AnimateButton();
  void RewardDailyReward();
  void RevertReward();
  void OnClick();
  SCENE_CLASS(DailyRewardPrefab_C)

 protected:
  void update() override;

 private:
  void show_button(bool is_shown);
  Routine block_closing();  // the calendar can't be closed meanwhile
  Tween pulsatingTween;
};

class DailyRewards_C : public Component {
 public:
  static Ref<DailyRewards_C>& instance;
  static int& dayToUnlock;  // counted from 0
  static DateTime& dailyRewardUnlockTime;
  static bool& clickedDailyReward;   // waiting for the server's answer
  static bool& isRewardAnimationOn;  // the calendar can't be closed now
  static std::vector<Ref<DailyRewardPrefab_C>>& days;
  static bool& wasDailyRewardsAvailable;
  static bool& wasDailyRewardClaimed;
  Ref<Node> DaysContent, glad;
  Template DaysPrefab;
  std::vector<std::string> rewardImages;  // coins, gems, characters

  static void PrepareToShowDailyRewards();
  static bool isDailyRewardAvailable();
  static void UpdateTimerForDailyRewards();
  static void SetDailyRewardSuccess(const DateTime& unlockTime, int dayToCollect);
  static void SetDailyRewardFailure();
  static void EventDailyRewardsClose();
  void CloseDailyRewards();

  // A collected day whose chest hasn't arrived yet. It is stored on the device, so that it survives a restart.
  static bool is_bag_owed();
  static void set_bag_owed(bool is_owed);

  SCENE_CLASS(DailyRewards_C)

 protected:
  void created() override { instance = this; }

 private:
  void StartCountdownBySecondForDailyRewards();
  void show_next_days();
};

}  // namespace game
