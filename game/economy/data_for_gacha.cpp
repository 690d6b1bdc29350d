#include "game/economy/data_for_gacha.hpp"

namespace {
constexpr int steps = 500;

std::vector<ChestType> chest_cycle() {
  constexpr std::string_view pattern = "SSSGSSGSSSSGSSGSSSGSSSSGSGSSSSGSSSSGSSGS";
  std::vector<ChestType> cycle;
  for (int step = 0; step < steps; ++step)
    cycle.push_back(pattern[step % pattern.size()] == 'G' ? ChestType::GOLD : ChestType::SILVER);
  for (int step : {11, 83, 131, 203, 251, 323, 371, 443, 491}) cycle[step] = ChestType::MEGA;
  for (int step : {51, 158, 190, 230, 291, 398, 430, 470}) cycle[step] = ChestType::MAJESTIC;
  for (int step : {100, 275}) cycle[step] = ChestType::CORVEL;
  cycle[499] = ChestType::LEGENDARY;
  return cycle;
}
}  // namespace

DataForGacha::DataForGacha()
    : upgrades_(read_table<Upgrade>("upgrades")),
      chests_(read_table<Chest>("chests")),
      rewards_(read_table<Rewards>("chest_rewards")),
      cycle_(chest_cycle()) {}

int DataForGacha::GetCardsRequiredForUpgrade(int level, int rarity) const {
  return level >= int(upgrades_.size()) ? -1 : rarity >= 4 ? -2 : upgrades_.at(level).cards.at(rarity);
}
int DataForGacha::GetCoinsRequiredForUpgrade(int level, int rarity) const {
  return level >= int(upgrades_.size()) ? -1 : rarity >= 4 ? -2 : upgrades_.at(level).coins.at(rarity);
}

ChestType DataForGacha::GetCurrentChest(int last) const { return cycle_[last >= 0 && last < steps ? last : 0]; }
int DataForGacha::GetNextChestIndex(int last) const { return last < 0 || last + 1 >= steps ? 0 : last + 1; }
std::pair<int, ChestType> DataForGacha::GetNextChest(int last) const {
  const int next = GetNextChestIndex(last);
  return {next, cycle_[next]};
}

const DataForGacha::Reward& DataForGacha::GetChestReward(int type, int arenaIndex) const {
  static constexpr Reward trainer{36, 0, 8};
  const Rewards& row = rewards_.at(std::min(arenaIndex, int(rewards_.size()) - 1));
  switch (ChestType(type)) {
    case ChestType::SILVER:
      return row.silver;
    case ChestType::GOLD:
      return row.gold;
    case ChestType::MAJESTIC:
      return row.majestic;
    case ChestType::MEGA:
      return row.mega;
    case ChestType::TRIUMPH:
      return row.triumph;
    case ChestType::CORVEL:
    case ChestType::LEGENDARY:
      return row.corvel;
    case ChestType::TRAINER:
      return trainer;
    default:
      return row.free;
  }
}
