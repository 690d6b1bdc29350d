// The results of the last ten matches that counted, and the win percentage that matchmaking receives.
#pragma once
#include <vector>

#include "engine/engine.hpp"
#include "engine/storage/json.hpp"

namespace game {

struct PlayerWinPerCentageData {
  std::vector<int> playerWinStatus;  // oldest first: 1 won, 0 lost
  JSON_FIELDS(playerWinStatus)
};

class WinPercentageCalculator {
 public:
  static PlayerWinPerCentageData& playerWinStatus;
  static int& maxListCount;

  static void LoadWinPercentage();
  static void LoadPlayerWinData();
  static void OnGameComplete(bool won);  // call only after a match that counts
  static void SetPlayerWinStatusList(bool won);
  static void SavePlayerWinData();
  static int playerWinPercentage() { return CalCulatePlayerWinCount(); }
  static int CalCulatePlayerWinCount();  // at most 20 up to arena 2
};

}  // namespace game
