// What chests bring and upgrades cost. Chests come in a fixed cycle of 500.
#pragma once
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "engine/storage/json.hpp"
#include "game/core/table.hpp"

enum class ChestType { FREE, SILVER, GOLD, MAJESTIC, MEGA, TRIUMPH, CORVEL, LEGENDARY, TRAINER };
inline constexpr const char* names_of(ChestType) {
  return "FREE, SILVER, GOLD, MAJESTIC, MEGA, TRIUMPH, CORVEL, LEGENDARY, TRAINER";
}

struct OpenChestReward {  // the master server's answer to the opening of a chest
  std::string coins, gems;
  std::vector<std::string> characterIds;
  std::vector<int> freeCardCount;  // one a character id
  JSON_FIELDS(coins, gems, characterIds, freeCardCount)
};

class DataForGacha {
 public:
  using Reward = std::array<int, 3>;  // coins, gems, character cards

  DataForGacha();
  const std::vector<ChestType>& chestCycleData() const { return cycle_; }

  // -1 past the last level, -2 for an unknown rarity
  int GetCardsRequiredForUpgrade(int currentLevelIndex, int charRarity) const;
  int GetCoinsRequiredForUpgrade(int currentLevelIndex, int charRarity) const;

  ChestType GetCurrentChest(int lastChestIndex) const;  // outside the cycle: its first
  int GetNextChestIndex(int lastChestIndex) const;      // the last one is followed by the first
  ChestType GetNextChestNumber(int lastChestIndex) const { return GetNextChest(lastChestIndex).second; }
  std::pair<int, ChestType> GetNextChest(int lastChestIndex) const;

  // Types outside the list read as its first or last.
  int GetChestTimeToOpen(int type) const { return chest(type).seconds; }
  int GetChestTimeToOpenInHours(int type) const { return chest(type).hours; }
  int GetChestUnlockCost(int type) const { return chest(type).gems; }
  const Reward& GetChestReward(int chestType, int arenaIndex) const;

  static int GetLevelNumberByRarity(int rarity) { return rarity == 0 ? 0 : rarity == 1 ? 2 : rarity == 2 ? 5 : 8; }
  static int GetDefaultUpgradeLevelIndexForRarity(int rarity) { return GetLevelNumberByRarity(rarity); }

 private:
  struct Upgrade {  // by rarity
    std::array<int, 4> cards{}, coins{};
    TABLE_ROW(cards, coins)
  };
  struct Chest {
    int seconds = 0, hours = 0, gems = 0;
    TABLE_ROW(seconds, hours, gems)
  };
  struct Rewards {
    Reward free{}, silver{}, gold{}, majestic{}, mega{}, triumph{}, corvel{};
    TABLE_ROW(free, silver, gold, majestic, mega, triumph, corvel)
  };
  const Chest& chest(int type) const { return chests_.at(std::clamp(type, 0, int(chests_.size()) - 1)); }
  std::vector<Upgrade> upgrades_;
  std::vector<Chest> chests_;
  std::vector<Rewards> rewards_;  // by arena
  std::vector<ChestType> cycle_;
};
