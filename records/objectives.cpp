/*
 * Counts how many of the three online objectives a match report fulfils. The objectives come from
 * the levels table, read on first use, and each is tested against the report on its own, so the
 * same sixes can serve both a boundary and a six objective.
 */
#include "records/objectives.hpp"

#include <algorithm>

#include "engine/storage/table.hpp"
#include "records/progress.hpp"

namespace records {

namespace {
struct Level {
  ObjectiveType objective1Type{}, objective2Type{}, objective3Type{};
  int objective1Count = 0, objective2Count = 0, objective3Count = 0, gamePlayMode = 0;
  TABLE_ROW(objective1Type, objective2Type, objective3Type, objective1Count, objective2Count, objective3Count,
            gamePlayMode)
};
}  // namespace

// The table is read once, on the first call; later calls return the same array, even if the table
// has changed.
const std::array<ObjectiveOfMatch, 3>& objectives_online() {
  static const auto all = [] {
    constexpr int online = 0;
    const auto levels = rt::read_table<Level>("levels");
    const auto found = std::ranges::find(levels, online, &Level::gamePlayMode);
    // Without an online row all three kinds are NONE, which nothing meets.
    const Level level = found == levels.end() ? Level() : *found;
    return std::array{ObjectiveOfMatch{level.objective1Type, level.objective1Count},
                      ObjectiveOfMatch{level.objective2Type, level.objective2Count},
                      ObjectiveOfMatch{level.objective3Type, level.objective3Count}};
  }();
  return all;
}

int objectives_met(const ReqUpdatePlayerStatsProto& match) {
  if (match.IsNormalmatch != "1" || match.is_Tutorial == "1") return 0;
  // Missing or unreadable numbers count as 0.
  const auto number = [](const Text& text) {
    int value = 0;
    return rt::read_value(std::string_view(text.value_or("")), value) ? value : 0;
  };
  return int(std::ranges::count_if(objectives_online(), [&](const ObjectiveOfMatch& objective) {
    switch (objective.kind) {
      case ObjectiveType::WINTHEMATCH:
        return match.win_Loss == "1";
      case ObjectiveType::BOUNDARIES_COUNT:
        // Three fours and two sixes make 5, enough for a count of 5 but not 6.
        return number(match.nof_4s) + number(match.nof_6s) >= objective.count;
      case ObjectiveType::SIX_COUNT:
        return number(match.nof_6s) >= objective.count;
      case ObjectiveType::WICKETS_COUNT:
        return number(match.w_Taken) >= objective.count;
      default:
        return false;  // no report contains it
    }
  }));
}

}  // namespace records
