// The levels of a player's experience as the master server counts it: 0 to 12.
#pragma once
#include <array>

#include "game/core/table.hpp"

class XpLevelData {
 public:
  // Levels and rarities outside the table read as its first or last.
  int GetXpRequiredForLevelUp(int xpLevelIndex) const {
    return level(xpLevelIndex).toLevelUp;
  }  // -1: there is no next one
  int GetXpGainedFromCharUpgrade(int characterLevel, int rarity) const {
    return level(characterLevel).fromUpgrade[ValidateRarity(rarity)];
  }
  int GetXpGaindedFromCharacterDonation(int rarity) const { return std::array{0, 10, 10, 0}[ValidateRarity(rarity)]; }
  int GetElixerBudgetRequiedForXpLevel(int xpLevelIndex) const { return level(xpLevelIndex).budget; }  // of a line-up
  int GetXPGainedFromQuestClaim(int) const { return 5; }
  int GetXpClaimedFromAchievementUnlock(int) const { return 5; }
  int GetPlayerElixirAmoutBasedOnRarity(int rarity) const { return std::array{5, 10, 20, 35}.at(rarity); }
  int ValidateXpLevelIndex(int levelIndex) const { return std::clamp(levelIndex, 0, int(levels_.size()) - 1); }
  int ValidateRarity(int rarity) const { return std::clamp(rarity, 0, 3); }

 private:
  struct Level {
    int toLevelUp = 0;
    std::array<int, 4> fromUpgrade{};
    int budget = 0;
    TABLE_ROW(toLevelUp, fromUpgrade, budget)
  };
  const Level& level(int index) const { return levels_.at(ValidateXpLevelIndex(index)); }
  std::vector<Level> levels_ = read_table<Level>("player_levels");
};
