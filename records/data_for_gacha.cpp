/*
 * Fills the chest and upgrade lists once, in the constructor, and then answers lookups from them.
 * The chest cycle is computed in code, while prices, times and rewards come from tables whose row
 * order becomes the level, chest type or arena index. The lookups are const, but treat an index
 * outside its list differently: prices return a negative code, chest types are clamped, cycle
 * positions go to the first chest, and arenas past the end use the last row.
 */
#include "records/data_for_gacha.hpp"

#include <algorithm>
#include <string_view>

#include "engine/storage/table.hpp"

namespace records {

namespace {
constexpr int cycle_length = 500;

std::vector<ChestType> chest_cycle() {
  // The 40 letters repeat through the 500 steps, so the last round stops halfway. Step 43, for
  // example, takes letter 3, a G, and becomes gold.
  constexpr std::string_view pattern = "SSSGSSGSSSSGSSGSSSGSSSSGSGSSSSGSSSSGSSGS";
  std::vector<ChestType> cycle;
  for (int step = 0; step < cycle_length; ++step)
    cycle.push_back(pattern[step % pattern.size()] == 'G' ? ChestType::GOLD : ChestType::SILVER);
  // The rarer chests replace what the pattern put at these steps, so they must be set after the
  // fill. Step 11 was gold before it became mega.
  for (int step : {11, 83, 131, 203, 251, 323, 371, 443, 491}) cycle[step] = ChestType::MEGA;
  for (int step : {51, 158, 190, 230, 291, 398, 430, 470}) cycle[step] = ChestType::MAJESTIC;
  for (int step : {100, 275}) cycle[step] = ChestType::CORVEL;
  cycle[499] = ChestType::LEGENDARY;
  return cycle;
}

struct Upgrade {  // by rarity
  std::array<int, 4> cards{}, coins{};
  TABLE_ROW(cards, coins)
};
struct Chest {
  int seconds = 0, hours = 0, gems = 0;
  TABLE_ROW(seconds, hours, gems)
};
struct Rewards {
  DataForGacha::Reward free{}, silver{}, gold{}, majestic{}, mega{}, triumph{}, corvel{};
  TABLE_ROW(free, silver, gold, majestic, mega, triumph, corvel)
};

int value_for_type(const std::vector<int>& list, int type) {
  // With 9 entries, type 12 reads entry 8 and type -1 reads entry 0. The list must not be empty,
  // or the upper bound would fall below the lower.
  return list.at(std::clamp(type, 0, int(list.size()) - 1));
}
int price_for(const std::vector<std::array<int, 4>>& list, int level, int rarity) {
  // The level is checked first, so a level past the end gives -1 even with an unknown rarity. With
  // 10 rows, level 10 gives -1, and level 3 with rarity 4 gives -2. Negative arguments aren't
  // turned into a code: at() throws.
  return level >= int(list.size()) ? -1 : rarity >= 4 ? -2 : list.at(level).at(rarity);
}
}  // namespace

DataForGacha::DataForGacha() : chestCycleData(chest_cycle()) {
  // Rows are appended in table order, and the row number is the level in later lookups, so
  // reordering the table changes the prices.
  for (const Upgrade& upgrade : rt::read_table<Upgrade>("upgrades")) {
    charUpgrade_Cards.push_back(upgrade.cards);
    charUpgrade_Coins.push_back(upgrade.coins);
  }
  for (const Chest& chest : rt::read_table<Chest>("chests")) {
    chestTimeToOpenInSeconds.push_back(chest.seconds);
    chestTimeToOpenInHours.push_back(chest.hours);
    gemsRequiredToUnlock.push_back(chest.gems);
  }
  for (const Rewards& arena : rt::read_table<Rewards>("chest_rewards")) {
    rewardsForFreeChest.push_back(arena.free);
    rewardsForSliverChest.push_back(arena.silver);
    rewardsForGoldChest.push_back(arena.gold);
    rewardsForMajesticChest.push_back(arena.majestic);
    rewardsForMegaChest.push_back(arena.mega);
    rewardsForTriumphChest.push_back(arena.triumph);
    rewardsForCorvelChest.push_back(arena.corvel);
  }
}

int DataForGacha::GetCardsRequiredForUpgrade(int level, int rarity) const {
  return price_for(charUpgrade_Cards, level, rarity);
}
int DataForGacha::GetCoinsRequiredForUpgrade(int level, int rarity) const {
  return price_for(charUpgrade_Coins, level, rarity);
}

ChestType DataForGacha::GetCurrentChest(int last_index) const {
  return chestCycleData[last_index >= 0 && last_index < cycle_length ? last_index : 0];
}
int DataForGacha::GetNextChestIndex(int last_index) const {
  // 498 leads to 499, and 499 back to 0. A negative index, as when there was no chest yet, also
  // starts at 0.
  return last_index < 0 || last_index + 1 >= cycle_length ? 0 : last_index + 1;
}
std::pair<int, ChestType> DataForGacha::GetNextChest(int last_index) const {
  const int next = GetNextChestIndex(last_index);
  return {next, chestCycleData[next]};
}

int DataForGacha::GetChestTimeToOpen(int type) const { return value_for_type(chestTimeToOpenInSeconds, type); }
int DataForGacha::GetChestTimeToOpenInHours(int type) const { return value_for_type(chestTimeToOpenInHours, type); }
int DataForGacha::GetChestUnlockCost(int type) const { return value_for_type(gemsRequiredToUnlock, type); }

const DataForGacha::Reward& DataForGacha::GetChestReward(int type, int arenaIndex) const {
  // The explicit reference type matters: without it the lambda would return a copy, and the method
  // a reference to a temporary.
  auto reward_for_arena = [&](const std::vector<Reward>& list) -> const Reward& {
    // Only the upper end is limited: with 5 arenas, index 7 reads row 4, while a negative index or
    // an empty list makes at() throw.
    return list.at(std::min(arenaIndex, int(list.size()) - 1));
  };
  switch (ChestType(type)) {
    case ChestType::SILVER:
      return reward_for_arena(rewardsForSliverChest);
    case ChestType::GOLD:
      return reward_for_arena(rewardsForGoldChest);
    case ChestType::MAJESTIC:
      return reward_for_arena(rewardsForMajesticChest);
    case ChestType::MEGA:
      return reward_for_arena(rewardsForMegaChest);
    case ChestType::TRIUMPH:
      return reward_for_arena(rewardsForTriumphChest);
    case ChestType::CORVEL:
    case ChestType::LEGENDARY:
      return reward_for_arena(rewardsForCorvelChest);
    case ChestType::TRAINER:
      return rewardsForTrainerChest;
    // FREE arrives here, and so does any number that is no ChestType.
    default:
      return reward_for_arena(rewardsForFreeChest);
  }
}

}  // namespace records
