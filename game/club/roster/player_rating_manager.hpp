// A character's rating at each upgrade level from 0 to 12. Below the first level of its rarity the rating is -1.
#pragma once

namespace game {

class PlayerRatingManager {
 public:
  static int GetPlayerRating(int upgradeLevelIndex, int charId);  // higher levels count as the last one
};

}  // namespace game
