// The levels of a player's experience, 0 to 12, as both the game and the master server count them.
#pragma once
#include <algorithm>
#include <array>
#include <vector>

namespace records {

class XpLevelData {
 public:
  using ByRarity = std::array<int, 4>;
  std::vector<int> xpRequiredForLevelUp;           // -1: no next level
  std::vector<ByRarity> xpGainedFromCharUpgrade;   // by the character's level
  std::vector<int> elixirBudgetRequiedForXpLevel;  // of a line-up
  ByRarity xpGaindedFromCharacterDonation{0, 10, 10, 0};
  ByRarity elixirBasedOnRarity{5, 10, 20, 35};  // cost of a character, from that budget
  int XpGainedFromQuestClaim = 5, xpGainedFromAchievemnet = 5;

  XpLevelData();

  // Levels and rarities outside the table count as its first or last.
  int GetXpRequiredForLevelUp(int xpLevelIndex) const;
  int GetXpGainedFromCharUpgrade(int characterLevel, int rarity) const;
  int GetXpGaindedFromCharacterDonation(int rarity) const;
  int GetElixerBudgetRequiedForXpLevel(int xpLevelIndex) const;
  int GetXPGainedFromQuestClaim(int /*xpLevelIndex*/) const { return XpGainedFromQuestClaim; }
  int GetXpClaimedFromAchievementUnlock(int /*xpLevelIndex*/) const { return xpGainedFromAchievemnet; }
  int GetPlayerElixirAmoutBasedOnRarity(int rarity) const { return elixirBasedOnRarity.at(rarity); }
  int ValidateXpLevelIndex(int levelIndex) const;
  int ValidateRarity(int rarity) const { return std::clamp(rarity, 0, 3); }
};

}  // namespace records
