// The XP levels 0 to 25, which decide on entry fees, rewards and unlocks, and the player's position in them.
#pragma once
#include <array>

#include "game/core/table.hpp"

namespace game {

enum XpDataIndex { XP_FOR_MATCHED_PLAYED, XP_FOR_SIX, XP_FOR_FOUR, XP_FOR_WIN, XP_FOR_QUEST, XP_FOR_OVERALL_QUEST };
enum XpCoinsIndex { XP_ENTRY_COST, XP_REWARD };

struct XpLevels {                                          // one entry per level
  std::vector<std::array<int, 6>> xpDataForEachLevel;      // indexed by XpDataIndex; the last level earns nothing
  std::vector<int> xpRequiredToCompleteLevel;              // -1: there is no next level
  std::vector<std::array<int, 2>> coinsRequiredForLevel;   // indexed by XpCoinsIndex
  std::vector<std::string> gameTags;                       // the player's title
  std::vector<std::vector<int>> charcaters, jersy, shoes;  // unlocked by the level
  static const XpLevels& table();
};

struct XpData {
  int currentXpLevelIndex = 0, previousXpLevelIndex = 0;
  int currentPlayingXpLevelIndex = 0;  // the next match uses this level's fee and reward
  int currentXp = 0;                   // within the current level
  int targetXp = 0;                    // as last loaded
  int xpForRareCharater = 100, xpForEpicCharacter = 300, xpForLegendaryCharacter = 500, xpPerAchievement = 100;

  int GetCurrentXpLevelIndex() const { return currentXpLevelIndex; }
  void SetPrevXpLevelIndex() { previousXpLevelIndex = currentXpLevelIndex; }
  void SetCurrentPlayingXpLevelIndex(int level) { currentPlayingXpLevelIndex = level; }
  // Chooses the highest level that the coins can pay for, if there is one.
  void SetCurrentPlayingXpLevelIndexByCoins(std::int64_t coins);
  void IncrementCurrentXpLevelIndex() { currentPlayingXpLevelIndex = ++currentXpLevelIndex; }
  int GetTargetXp() const { return targetXp; }
  int GetXpPerAchievement() const { return xpPerAchievement; }
  int GetXpForRareCharater() const { return xpForRareCharater; }
  int GetXpForEpicCharater() const { return xpForEpicCharacter; }
  int GetXpForLegendaryCharater() const { return xpForLegendaryCharacter; }

  // Values of the table. A level outside the table throws.
  static const std::array<int, 6>& GetXpDataForLevel(int level) {
    return XpLevels::table().xpDataForEachLevel.at(level);
  }
  static int GetRequiredXpToCompleteLevel(int level) { return XpLevels::table().xpRequiredToCompleteLevel.at(level); }
  int GetRequiredXpToCompleteLevel() const { return GetRequiredXpToCompleteLevel(currentXpLevelIndex); }
  static int GetRequriredCoinsForLevelIndex(int level, XpCoinsIndex column) {
    return XpLevels::table().coinsRequiredForLevel.at(level)[column];
  }
  static int GetRewardCoinsOfLevel(int level, XpCoinsIndex column) {
    return GetRequriredCoinsForLevelIndex(level, column);
  }
  int GetRequiredCoinsToStartLevel(XpCoinsIndex column) const {
    return GetRequriredCoinsForLevelIndex(currentXpLevelIndex, column);
  }
  static const std::string& GetGameTagBasedOnXpLevel(int level) { return XpLevels::table().gameTags.at(level); }
  const std::string& GetGameTagBasedOnXpLevel() const { return GetGameTagBasedOnXpLevel(currentXpLevelIndex); }
  static const std::vector<int>& GetUnlockCharacterList(int level) { return XpLevels::table().charcaters.at(level); }
  static const std::vector<int>& GetUnlockJersyList(int level) { return XpLevels::table().jersy.at(level); }
  static const std::vector<int>& GetUnlockShoesList(int level) { return XpLevels::table().shoes.at(level); }
  // Number of levels that can be completed.
  static int GetTotalXPLevelsCount() { return int(XpLevels::table().gameTags.size()) - 1; }

  // ---- promised: the game itself calls none of these
  void SetCurrentXPLevelIndex(int level) { currentXpLevelIndex = level; }
  int GetPreviousXpLevelIndex() const { return previousXpLevelIndex; }
  int GetCurrentPlayingXpLevelIndex() const { return currentPlayingXpLevelIndex; }
  int GetRewardCoinsForCurrentXpLevel(XpCoinsIndex column) const { return GetRequiredCoinsToStartLevel(column); }
  void SetTargetXp(int xp) { targetXp = xp; }
};

}  // namespace game
