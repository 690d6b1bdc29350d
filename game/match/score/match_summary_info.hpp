// Summary for displays: the balls of the current over as last reported, and the number of balls in both innings.
#pragma once
#include <string>
#include <vector>

#include "game/core/game_constants.hpp"

namespace game {

struct MatchSummaryInfo {
  bool canResetGameCycle = false;  // promised: never read
  std::vector<int> matchDeliveryOutcomeList;
  int numberOfBallInFirstInnings = 0, numberOfBallInSecondInnings = 0;

  void UpdateMatchDeliveryOutcomeList(std::vector<int> outcomes) { matchDeliveryOutcomeList = std::move(outcomes); }
  void UpdateBallCount(int targetScore) {
    ++(targetScore == -1 ? numberOfBallInFirstInnings : numberOfBallInSecondInnings);
  }
  void ResetMatchInfoData() { *this = {true}; }

  // ---- promised: the game itself calls none of these
  std::string GetFirstInningsOver() const { return overs(numberOfBallInFirstInnings); }  // "2.3"
  std::string GetSecondInningsOver() const { return overs(numberOfBallInSecondInnings); }

 private:
  static std::string overs(int balls) {
    const int full_overs = balls / PalvenorConfig::BALLS_PER_OVER, extra_balls = balls % PalvenorConfig::BALLS_PER_OVER;
    return std::to_string(full_overs) +
           (extra_balls && full_overs != PalvenorConfig::MAX_OVERS ? "." + std::to_string(extra_balls) : "");
  }
};

}  // namespace game
