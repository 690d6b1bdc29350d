// A super over pays its runs, times a factor that grows with the player's level, in coins.
#pragma once
#include "engine/engine.hpp"
#include "game/core/table.hpp"

namespace game {

struct SuperOverStruct {  // coins a run
  int rewardMultiplierFreeMatch = 0, rewardMultiplierPaidMatch = 0;
  TABLE_ROW(rewardMultiplierFreeMatch, rewardMultiplierPaidMatch)
};
struct SuperOverData {
  static int& coins_won;  // in the last one
  static bool& paid;      // the coming or running one
  static int factor();    // of that one

  static const std::vector<SuperOverStruct>& dict();  // by XP level, 0 to 25
  static int GetRewardMultiplierFreeMatch(int level) { return dict().at(level).rewardMultiplierFreeMatch; }
  static int GetRewardMultiplierPaidMatch(int level) { return dict().at(level).rewardMultiplierPaidMatch; }
};

}  // namespace game
