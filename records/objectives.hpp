// What a match against an opponent online asks of the player. Each objective that he meets is a cup for his league
// team; phone and server count alike, from what a finished match reports.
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
