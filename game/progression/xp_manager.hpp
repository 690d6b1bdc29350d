// A player's experience (XP), in two counts that don't know of each other: the levels 0 to 25 that entry fees, rewards
// and unlocks go by (`xpData`), and the master server's record with levels 0 to 12, raised here by character upgrades.
#pragma once
#include <cstdint>

#include "engine/storage/json.hpp"
#include "game/core/table.hpp"

enum XpDataIndex { XP_FOR_MATCHED_PLAYED, XP_FOR_SIX, XP_FOR_FOUR, XP_FOR_WIN, XP_FOR_QUEST, XP_FOR_OVERALL_QUEST };
enum XpCoinsIndex { XP_ENTRY_COST, XP_REWARD };
enum class XpForIndividualData {
  XP_FOR_ACHIEVEMENT,
  XP_FOR_UNLOCK_RARE_CHARACTER,
  XP_FOR_UNLOCK_EPIC_CHARACTER,
  XP_FOR_UNLOCK_LEGENDARY_CHARACTER
};

struct XpLevel {
  std::array<int, 6> xp{};  // what a match, a six ... brings there
  int toComplete = -1;      // -1: there is no next level
  std::array<int, 2> coins{};
  std::string title;
  std::vector<int> characters, jerseys, shoes;  // unlocked there
  TABLE_ROW(xp, toComplete, coins, title, characters, jerseys, shoes)
};

struct XpData {
  int currentXpLevelIndex = 0, previousXpLevelIndex = 0;
  int currentPlayingXpLevelIndex = 0;  // whose fee and reward the next match uses
  int currentXp = 0;                   // inside the present level
  static const XpLevel& level(int index);
};

struct PlayerXpLevelDetails {  // as stored and sent
  std::string level, xp, targetXp;
  JSON_FIELDS(level, xp, targetXp)
};

class XpManager {
 public:
  // ---- the master server's record
  static inline int& currentXp = initially(0);
  static inline int& targetXp = initially(0);
  static inline int& currentXpLevelIndex = initially(0);
  static void InitPlayerXpDetailsFromServer(const PlayerXpLevelDetails& record);  // stops at a text that is no number
  static int GetCurrentXp() { return currentXp; }
  static int GetTargetXp() { return targetXp; }
  static int GetCurrentXpLevelIndex() { return currentXpLevelIndex; }
  static void AddXp(int xp);
  static void HandleXpLevelIndexIncrement();  // at most one level a call
  static void UpdateXPOnCharUpgrade(int characterLevel, int rarity) {
    AddXp(GetXpGainedFromCharacterUpgrade(characterLevel, rarity));
  }
  static int GetXpGainedFromCharacterUpgrade(int characterLevel, int rarity);
  static int GetXpRequiredForLevelUp(int xpLevelIndex);
  static const std::string& GetGameTagBasedOnCurrentXp() { return XpData::level(currentXpLevelIndex).title; }

  // ---- the level table
  static inline XpData& xpData = initially();
  static inline int& totalXpGainedForLastMatch = initially(0);
  static inline bool& hasLeveledUp = initially(false);
  static int GetCurrentXpLevel() { return xpData.currentXpLevelIndex; }
  static int GetCurrentPlayingXpLevel() { return xpData.currentPlayingXpLevelIndex; }
  static int GetCurrentXpCount() { return xpData.currentXp; }
  static int GetXpRequired() { return XpData::level(GetCurrentXpLevel()).toComplete; }
  static int GetEntryCoinsForCurrentPlayingXPLevel(int level) { return XpData::level(level).coins[XP_ENTRY_COST]; }
  static int GetRewardCoinsForCurrentPlayedXpLevel(int level) { return XpData::level(level).coins[XP_REWARD]; }
  static const std::vector<int>& GetUnlockCharacterList(int level) { return XpData::level(level).characters; }
  static const std::vector<int>& GetUnlockJersyList(int level) { return XpData::level(level).jerseys; }
  static const std::vector<int>& GetUnlockShoesList(int level) { return XpData::level(level).shoes; }
  static int GetXpForRarity(XpForIndividualData kind);
  static void UpdateXpCount(int count, XpForIndividualData kind);
  static void UpdateCurrentPlayingXpLevelByAvailableCoins();  // the highest that the coins can pay
  static void HandleXpLevelIncrement();
  static void SavePlayerXpInPlayerPrefs();
  static int GetDoubleXpMultiplier() { return 1; }  // no power-up doubles it yet
  static void UpdateXpPerAchievement() {}

  // ---- after a match
  static void SetCurrentXpValues(int xpLevelNumber, int nofSixes, int nofFours, int winValue);
  static void ResetValues() { played = {}; }
  static void CalculateAndUpdateXp(bool watchedAd);
  static int GetXpToAdd(int xpLevelNumber, int nofSixes, int nofFours, int winLoss);
  static void SetTotalXpWonForLastMatchToZero() { totalXpGainedForLastMatch = 0; }

  // ---- tutorial matches that have paid their XP
  static int GetTutorialLevelIndex();
  static void SetTutorialLevelIndex(int index);

 private:
  struct Played {
    int level = 0, sixes = 0, fours = 0, won = -1;
  };
  static inline Played& played = initially();
};
