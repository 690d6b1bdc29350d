// What the score keeps for displays: the balls of the present over as last reported, and how many balls both innings had.
#pragma once
#include <string>
#include <vector>

struct MatchSummaryInfo {
  bool canResetGameCycle = false;
  std::vector<int> matchDeliveryOutcomeList;
  int numberOfBallInFirstInnings = 0, numberOfBallInSecondInnings = 0;

  void UpdateMatchDeliveryOutcomeList(std::vector<int> outcomes) { matchDeliveryOutcomeList = std::move(outcomes); }
  void UpdateBallCount(int targetScore) { ++(targetScore == -1 ? numberOfBallInFirstInnings : numberOfBallInSecondInnings); }
  void ResetMatchInfoData() { *this = {true}; }
};
