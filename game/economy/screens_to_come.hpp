// Rewards that come later: the menu reads these fields and calls these operations, which do nothing yet.
#pragma once
#include <string>

#include "engine/engine.hpp"
#include "game/core/date_time.hpp"

struct DailyRewards_C {
  static inline bool& isRewardAnimationOn = initially(false);
  static inline int& dayToUnlock = initially(0);
  static inline DateTime& dailyRewardUnlockTime = initially();
  static inline bool& clickedDailyReward = initially(false);  // the server hasn't answered yet
  static void EventDailyRewardsClose() {}
  static void PrepareToShowDailyRewards() {}
  static void SetDailyRewardFailure() {}
  static void SetDailyRewardSuccess(const DateTime& unlockTime, int dayToCollect) {
    dailyRewardUnlockTime = unlockTime, dayToUnlock = dayToCollect;
  }
  static void UpdateTimerForDailyRewards() {}
};
struct SpinWheel_C {
  static inline bool& isSpinWheelSpinning = initially(false);
  static void EventSpinWheelClose() {}
  static void PrepareToShowSpinWheel() {}
};
