// A character's rating at each upgrade level, 0 to 12. Below the first level of his rarity it is -1.
#pragma once

namespace game {

class PlayerRatingManager {
 public:
  static int GetPlayerRating(int upgradeLevelIndex, int charId);  // higher levels read as the last
};

}  // namespace game
