// Reports where coins and gems come from and what they are spent on. It keeps its own count of each balance, split into
// free and paid. This count never affects a balance and may fall below 0.
#pragma once
#include <string>

#include "game/core/preference.hpp"

namespace game {

struct PalvenorAnalyticsCurrencyTracker {
  struct SinkData {
    int freeSpent = 0, paidSpent = 0;
  };
  static inline const DevicePreference<int> free_coins{"free_coins"}, free_gems{"free_gems"};
  static void UpdateCoins(const std::string& source, int amount, bool paid);  // negative amount: spent
  static void UpdateGems(const std::string& source, int amount, bool paid);
  static SinkData GetSpent(int amount, int free, int paid, bool from_paid);
  static void CheckAndInitFirstTime();
};

}  // namespace game
