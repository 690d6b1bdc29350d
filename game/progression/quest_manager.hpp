// The player's four daily quests, as the server last sent them: with the bat, with the ball, and each of these with a
// chosen character.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

struct RespQuestInfo {  // lists by slot
  std::string CollectedAll, ResetQuestTime;
  std::vector<int> QuestClaimedValue, ObjectiveIndex, ObjectiveCount, ObjectiveCountProgress;
};

class QuestManager {
 public:
  static inline RespQuestInfo& questInfo = initially();
  static inline int& battingCharacterId = initially(23);  // until the line-up screen chooses them
  static inline int& bowlingCharacterId = initially(1);

  static void InitialiseQuestInfo(const RespQuestInfo& quests) { questInfo = quests; }
  static int GetTotalQuestCount() { return int(questInfo.ObjectiveCount.size()); }
  static int GetCompletedQuestCount();
  static int GetObjectiveCount(int slot) { return questInfo.ObjectiveCount.at(std::size_t(slot)); }
  static int GetObjectiveCountProgress(int slot) { return questInfo.ObjectiveCountProgress.at(std::size_t(slot)); }
  static int GetQuestClaimValue(int slot) { return questInfo.QuestClaimedValue.at(std::size_t(slot)); }  // 1: claimed
  static bool IsObjectiveCompleted(int slot) { return GetObjectiveCountProgress(slot) >= GetObjectiveCount(slot); }
  static std::string GetObjectiveType(int slot);  // "Hit 3 Sixes"
};
