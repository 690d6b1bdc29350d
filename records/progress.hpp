// What a player has achieved.
#pragma once
#include "records/account.hpp"

namespace records {

// A finished match, in decimal texts. `ended_at`: UTC in seconds, by the server's clock. The report may come much
// later.
struct ReqUpdatePlayerStatsProto {
  Text rId, win_Loss, r_Scored, b_Faced, nof_6s, nof_4s, ducks, r_Given, w_Taken, b_Bowled, maiden, hat_Trick,
      xpLevelNumber, is_Tutorial, trophies, IsNormalmatch, ended_at;
  JSON_FIELDS(rId, win_Loss, r_Scored, b_Faced, nof_6s, nof_4s, ducks, r_Given, w_Taken, b_Bowled, maiden, hat_Trick,
              xpLevelNumber, is_Tutorial, trophies, IsNormalmatch, ended_at)
};

struct RequestModifyPlayerStats {
  Text TotalWin, TotalLosses, TotalMatchPlayed;
  JSON_FIELDS(TotalWin, TotalLosses, TotalMatchPlayed)
};

struct RequestUserProfile {
  std::int32_t Rid = 0;
  JSON_FIELDS(Rid)
};

struct ProtoResponsePlayerProfile {
  Text MaxUseCharacter;
  ProtoRespPlayerStats playerStats;
  ProtoPlayerXpLevel PlayerXp;
  ProtoAchivementBadge Achivementbadges;
  JSON_FIELDS(MaxUseCharacter, playerStats, PlayerXp, Achivementbadges)
};

// ---- as JSON text

struct UpdateQuestInfo {
  std::vector<std::int32_t> ObjectiveIndex, ObjectiveCountProgress;
  JSON_FIELDS(ObjectiveIndex, ObjectiveCountProgress)
};

struct ClaimQuest {  // `quesType`: the slot, counted from 1
  std::string ObjectiveIndex, xplevel, quesType;
  JSON_FIELDS(ObjectiveIndex, xplevel, quesType)
};

// Quests as the game stores them.
struct RespQuestInfo {
  std::string CollectedAll, ResetQuestTime;
  std::vector<std::int32_t> QuestClaimedValue, ObjectiveIndex, ObjectiveCount, ObjectiveCountProgress;
  JSON_FIELDS(CollectedAll, ResetQuestTime, QuestClaimedValue, ObjectiveIndex, ObjectiveCount, ObjectiveCountProgress)
};

}  // namespace records
