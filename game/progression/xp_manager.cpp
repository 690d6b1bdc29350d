#include "game/progression/xp_manager.hpp"

#include "engine/storage/preferences.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/core/player_data_info.hpp"
#include "game/core/utility_manager.hpp"
#include "game/progression/xp_level_data.hpp"

namespace {
const XpLevelData& levels() {
  static const XpLevelData table;
  return table;
}
constexpr const char* tutorial_index = "PLAYED_TUTORIAL_LEVEL_INDEX";
}  // namespace

const XpLevel& XpData::level(int index) {
  static const auto table = read_table<XpLevel>("xp_levels");
  return table.at(index);
}

// ---- the master server's record

void XpManager::InitPlayerXpDetailsFromServer(const PlayerXpLevelDetails& record) {
  if (!read_value(record.xp, currentXp) || !read_value(record.targetXp, targetXp) ||
      !read_value(record.level, currentXpLevelIndex))
    log(Level::warning, "XP record: a text is no number");
}
void XpManager::AddXp(int xp) {
  currentXp += xp;
  HandleXpLevelIndexIncrement();
}
void XpManager::HandleXpLevelIndexIncrement() {
  const int needed = GetXpRequiredForLevelUp(currentXpLevelIndex);
  if (needed < 0 || currentXp < needed) return;
  currentXp -= needed;
  ++currentXpLevelIndex;
  targetXp = GetXpRequiredForLevelUp(currentXpLevelIndex);
}
int XpManager::GetXpGainedFromCharacterUpgrade(int level, int rarity) {
  return levels().GetXpGainedFromCharUpgrade(level, rarity);
}
int XpManager::GetXpRequiredForLevelUp(int level) { return levels().GetXpRequiredForLevelUp(level); }

// ---- the level table

void XpManager::HandleXpLevelIncrement() {
  const int needed = GetXpRequired();
  if (needed < 0 || xpData.currentXp < needed) return;
  xpData.currentXp -= needed;
  xpData.previousXpLevelIndex = xpData.currentXpLevelIndex++;
  xpData.currentPlayingXpLevelIndex = xpData.currentXpLevelIndex;
}

void XpManager::UpdateCurrentPlayingXpLevelByAvailableCoins() {
  std::int64_t coins = 0;
  if (!read_value(PlayerDataInfo::GetUserCoins(), coins))
    return log(Level::warning, "the player's coins are no number");
  for (int level = GetCurrentXpLevel(); level > PalvenorConfig::TUTORIAL_END_LEVEL; --level)
    if (GetEntryCoinsForCurrentPlayingXPLevel(level) <= coins) return void(xpData.currentPlayingXpLevelIndex = level);
}

int XpManager::GetXpForRarity(XpForIndividualData kind) {
  switch (kind) {
    case XpForIndividualData::XP_FOR_UNLOCK_RARE_CHARACTER:
      return 100;
    case XpForIndividualData::XP_FOR_UNLOCK_EPIC_CHARACTER:
      return 300;
    default:
      return 500;
  }
}
void XpManager::UpdateXpCount(int count, XpForIndividualData kind) {
  if (GetCurrentXpLevel() <= 0) return;
  const int amount = kind == XpForIndividualData::XP_FOR_ACHIEVEMENT ? 100 : GetXpForRarity(kind);
  xpData.currentXp += count * amount * GetDoubleXpMultiplier();
  HandleXpLevelIncrement();
  UpdateCurrentPlayingXpLevelByAvailableCoins();
}

void XpManager::SavePlayerXpInPlayerPrefs() {
  const PlayerXpLevelDetails record{std::to_string(GetCurrentXpLevel()), std::to_string(GetCurrentXpCount()),
                                    std::to_string(GetXpRequired())};
  if (const auto& store = PalvenorUtils::utilityManager)
    store->SetSecurePlayerPrefsString(PlayerDataInfo::account_key("currentXpLevelJson"), write_json(record));
  preferences::save();
}

// ---- after a match

void XpManager::SetCurrentXpValues(int level, int sixes, int fours, int won) {
  played = {level, sixes, fours, won};
  xpData.currentPlayingXpLevelIndex = level;
}

int XpManager::GetXpToAdd(int level, int sixes, int fours, int won) {
  const auto& xp = XpData::level(level).xp;
  return xp[XP_FOR_MATCHED_PLAYED] + sixes * xp[XP_FOR_SIX] + fours * xp[XP_FOR_FOUR] + (won == 1 ? xp[XP_FOR_WIN] : 0);
}

void XpManager::CalculateAndUpdateXp(bool watchedAd) {
  const bool won = played.won == 1;
  if (GetCurrentXpLevel() > PalvenorConfig::TUTORIAL_END_LEVEL) {
    const int xp = GetXpToAdd(played.level, played.sixes, played.fours, played.won) * GetDoubleXpMultiplier() *
                   (watchedAd ? 2 : 1);
    xpData.currentXp += xp;
    totalXpGainedForLastMatch += xp;
    HandleXpLevelIncrement();
    UpdateCurrentPlayingXpLevelByAvailableCoins();
    SavePlayerXpInPlayerPrefs();
  } else if (GetCurrentXpLevel() == 0 && won) {
    xpData.currentXp += PalvenorConfig::XP_FOR_TUTORIAL_LEVELS;
    totalXpGainedForLastMatch = PalvenorConfig::XP_FOR_TUTORIAL_LEVELS;
    if (GetTutorialLevelIndex() == 1) HandleXpLevelIncrement();
    SetTutorialLevelIndex(GetTutorialLevelIndex() + 1);
  }
}

int XpManager::GetTutorialLevelIndex() { return preferences::get_int(tutorial_index); }
void XpManager::SetTutorialLevelIndex(int index) { preferences::set_int(tutorial_index, index); }
