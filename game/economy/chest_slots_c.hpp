// The player's chests. Until the dashboard shows them, only the chest that a won match earns is asked for.
#pragma once
#include <string>

#include "engine/engine.hpp"

struct ChestSlots_C {
  static inline int& lastPopulatedChestId = initially(0);
  static inline int& currentToBeClaimedQuestType = initially(0);  // 5: the daily reward
  static Task<> RequestRewardChestOnGameOver(std::string lastChestSquenceIndex);
  static void RequestSpecialChestOpen(const std::string&) {}
  static void PrepareChestSlots() {}
  static void AnimateChestSlots() {}
  static void ResetAnimForStart() {}
  static void ResetDefaultChestForAnimation() {}
};
