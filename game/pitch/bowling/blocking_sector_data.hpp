// The deliveries that a bot bowls with each bowler: one for each of the six sectors of an over.
#pragma once
#include <string>

namespace game {

struct BlockingSectorData {
  static std::string GetKeyForBatsman(int character, int sector, bool isRighty);  // "0_0_0418" for an unknown bowler
};

}  // namespace game
