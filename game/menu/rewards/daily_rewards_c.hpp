// The calendar of thirty days, a reward a day. The master server moves it on; what a day brings comes as a chest.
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
  void offer(bool on);
  Routine celebrate();  // meanwhile the calendar can't be closed
  Tween pulsatingTween;
};

class DailyRewards_C : public Component {
 public:
  static inline Ref<DailyRewards_C>& instance = initially();
  static inline int& dayToUnlock = each_session(0);  // counted from 0
  static inline DateTime& dailyRewardUnlockTime = each_session();
  static inline bool& clickedDailyReward = each_session(false);   // the server hasn't answered yet
  static inline bool& isRewardAnimationOn = each_session(false);  // it can't be closed now
  static inline std::vector<Ref<DailyRewardPrefab_C>>& days = each_session();
  static inline bool& wasDailyRewardsAvailable = each_session(false);
  static inline bool& wasDailyRewardClaimed = each_session(false);
  Ref<Node> DaysContent;
  Template DaysPrefab;
  std::vector<std::string> rewardImages;  // coins, gems, characters

  static void PrepareToShowDailyRewards();
  static bool isDailyRewardAvailable();
  static void UpdateTimerForDailyRewards();
  static void SetDailyRewardSuccess(const DateTime& unlockTime, int dayToCollect);
  static void SetDailyRewardFailure();
  static void EventDailyRewardsClose();
  void CloseDailyRewards();

  // A collected day whose chest hasn't come yet: kept on the device, or it would be lost with the game.
  static bool owed();
  static void owe(bool on);

  SCENE_CLASS(DailyRewards_C)

 protected:
  void created() override { instance = this; }

 private:
  void StartCountdownBySecondForDailyRewards();
  void highlight();
};

}  // namespace game
