// The game server's word that both sides are ready for the next ball, with the score as it counts.
#pragma once
#include <vector>

struct ResponseBothReadyDelivery {
  int Over = 0, CurrentBallsCompleted = 0;  // of the innings, of the over
  int CurrentScore = 0, Wickets = 0;
  int TargetScore = -1;  // none in the first innings
  std::vector<int> deliveryOutcomeListOfAOver;
  int BatsManIndex = 0, NonStrikerIndex = 0, BowlerIndex = 0;  // characters
  bool IsReviewUsed = false;
};
