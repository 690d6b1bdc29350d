// What chests bring and upgrades cost. The game shows it, and the server decides it. Chests come in a fixed cycle of
// 500.
#pragma once
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "engine/storage/json.hpp"

namespace records {

enum class ChestType { FREE, SILVER, GOLD, MAJESTIC, MEGA, TRIUMPH, CORVEL, LEGENDARY, TRAINER };
inline constexpr const char* names_of(ChestType) {
  return "FREE, SILVER, GOLD, MAJESTIC, MEGA, TRIUMPH, CORVEL, LEGENDARY, TRAINER";
}

struct ChestInfo {  // the player's slots: texts, one entry for each slot, "-1" for none
  std::string lastChestSeqIndex;
  std::vector<std::string> chestIndexArray, chestOpenTimeArray, arenaIndexArray;
  JSON_FIELDS(lastChestSeqIndex, chestIndexArray, chestOpenTimeArray, arenaIndexArray)
  bool operator==(const ChestInfo&) const = default;
};

struct OpenChestReward {  // the master server's answer when a chest is opened
  std::string coins, gems;
  std::vector<std::string> characterIds;
  std::vector<int> freeCardCount;  // one for each character id
  JSON_FIELDS(coins, gems, characterIds, freeCardCount)
};

class DataForGacha {
 public:
  using Reward = std::array<int, 3>;                                     // coins, gems, character cards
  std::vector<std::array<int, 4>> charUpgrade_Cards, charUpgrade_Coins;  // by level and rarity
  std::vector<ChestType> chestCycleData;
  std::vector<int> chestTimeToOpenInSeconds, chestTimeToOpenInHours, gemsRequiredToUnlock;  // by ChestType
  std::vector<Reward> rewardsForFreeChest, rewardsForSliverChest, rewardsForGoldChest,
      rewardsForMajesticChest,  // by arena
      rewardsForTriumphChest, rewardsForMegaChest,
      rewardsForCorvelChest;  // legendary chests bring the same
  Reward rewardsForTrainerChest{36, 0, 8};

  DataForGacha();

  // -1 past the last level, -2 for an unknown rarity
  int GetCardsRequiredForUpgrade(int currentLevelIndex, int charRarity) const;
  int GetCoinsRequiredForUpgrade(int currentLevelIndex, int charRarity) const;

  ChestType GetCurrentChest(int lastChestIndex) const;  // outside the cycle: its first chest
  int GetNextChestIndex(int lastChestIndex) const;      // after the last one comes the first
  ChestType GetNextChestNumber(int lastChestIndex) const { return GetNextChest(lastChestIndex).second; }
  std::pair<int, ChestType> GetNextChest(int lastChestIndex) const;

  // Types outside the list count as its first or last.
  int GetChestTimeToOpen(int type) const;
  int GetChestTimeToOpenInHours(int type) const;
  int GetChestUnlockCost(int type) const;
  const Reward& GetChestReward(int chestType, int arenaIndex) const;

  static int GetLevelNumberByRarity(int rarity) { return rarity == 0 ? 0 : rarity == 1 ? 2 : rarity == 2 ? 5 : 8; }
  static int GetDefaultUpgradeLevelIndexForRarity(int rarity) { return GetLevelNumberByRarity(rarity); }
};

}  // namespace records
