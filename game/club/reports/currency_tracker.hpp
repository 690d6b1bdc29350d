// Tells where coins and gems come from and what they are spent on. It keeps a shadow of each balance, split into what
// was free and what was paid for; the shadow never changes a balance, and may fall below 0.
#pragma once
#include <string>

#include "game/core/preference.hpp"

namespace game {

struct PalvenorAnalyticsCurrencyTracker {
  struct SinkData {
    int freeSpent = 0, paidSpent = 0;
  };
  static inline const OfDevice<int> free_coins{"free_coins"}, free_gems{"free_gems"};
  static void UpdateCoins(const std::string& source, int amount, bool paid);  // below 0: spent
  static void UpdateGems(const std::string& source, int amount, bool paid);
  static SinkData GetSpent(int amount, int free, int paid, bool from_paid);
  static void CheckAndInitFirstTime();
};

}  // namespace game
