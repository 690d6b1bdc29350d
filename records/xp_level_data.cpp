/*
 * Copies the table of levels into three vectors at construction; the getters then index them with
 * levels and rarities forced into range.
 */
#include "records/xp_level_data.hpp"

#include "engine/storage/table.hpp"

namespace records {

namespace {
struct Row {
  int toLevelUp = 0;
  XpLevelData::ByRarity fromUpgrade{};
  int budget = 0;
  TABLE_ROW(toLevelUp, fromUpgrade, budget)
};
}  // namespace

XpLevelData::XpLevelData() {
  // A row's position is its level. All three vectors grow together, so one check of the index
  // serves them all.
  for (const Row& level : rt::read_table<Row>("player_levels")) {
    xpRequiredForLevelUp.push_back(level.toLevelUp);
    xpGainedFromCharUpgrade.push_back(level.fromUpgrade);
    elixirBudgetRequiedForXpLevel.push_back(level.budget);
  }
}

int XpLevelData::ValidateXpLevelIndex(int level) const {
  // With 13 rows, 20 becomes 12 and -3 becomes 0.
  return std::clamp(level, 0, int(xpRequiredForLevelUp.size()) - 1);
}
int XpLevelData::GetXpRequiredForLevelUp(int level) const {
  return xpRequiredForLevelUp.at(ValidateXpLevelIndex(level));
}
int XpLevelData::GetXpGainedFromCharUpgrade(int level, int rarity) const {
  // The clamped rarity, 0 to 3, fits the four places of the array.
  return xpGainedFromCharUpgrade.at(ValidateXpLevelIndex(level))[ValidateRarity(rarity)];
}
int XpLevelData::GetXpGaindedFromCharacterDonation(int rarity) const {
  return xpGaindedFromCharacterDonation[ValidateRarity(rarity)];
}
int XpLevelData::GetElixerBudgetRequiedForXpLevel(int level) const {
  return elixirBudgetRequiedForXpLevel.at(ValidateXpLevelIndex(level));
}

}  // namespace records
