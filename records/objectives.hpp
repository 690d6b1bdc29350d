// What an online match asks of the player. Each objective that they meet adds a cup for their league team. Phone and
// server both count them from the report of the finished match.
#pragma once
#include <array>

namespace records {

struct ReqUpdatePlayerStatsProto;

enum class ObjectiveType {
  NONE,
  BOUNDARIES_COUNT,
  CONSECUTIVE_BOUNDARIES,
  SIX_COUNT,
  CONSECUTIVE_SIX,
  WICKETS_COUNT,
  DOTBALLS,
  AGAINST_SPIN,
  AGAINST_FAST,
  CONSECUTIVE_DOTBALLS,
  MAIDEN_OVER,
  TARGET_SCORE,
  HATTRICK,
  WINTHEMATCH,
  SUPEROVER
};

struct ObjectiveOfMatch {
  ObjectiveType kind{};
  int count = 0;
};
const std::array<ObjectiveOfMatch, 3>& objectives_online();
int objectives_met(const ReqUpdatePlayerStatsProto& match);  // 0 to 3; 0 unless the match counts, and was online

}  // namespace records
