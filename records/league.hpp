// The league event: teams play fixtures of three collecting days and a match day, and their players' matches add cups.
#pragma once
#include <array>

#include "records/record.hpp"

namespace records {

inline constexpr int fixture_days = 4, match_day = 3;  // the days before are for collecting cups
inline constexpr std::array league_teams{"SOL", "HAR", "EMB", "DUN", "KH", "NGT", "VALE", "RUB"};

// By day: the player's cups; "-1" for a day that the fixture lacks, "99" for a completed one.
struct ResponseCups {
  std::string d1Cups, d2Cups, d3Cups, d4Cups;
  std::string playerTeamCups, opponentTeamCups;
  JSON_FIELDS(d1Cups, d2Cups, d3Cups, d4Cups, playerTeamCups, opponentTeamCups)
};

struct LeagueStanding {  // tm: the team, mp: matches played, tc: all its cups, pt: points, r: its rank
  std::string r, tm, trp, pt, mp, tc, cmc;
  JSON_FIELDS(r, tm, trp, pt, mp, tc, cmc)
};

// A fixture that the player helped to win. Its reward has already been booked.
struct LeagueResult {
  std::int64_t booked_at = 0;  // UTC in seconds; identifies the result
  std::string team, opponent;
  std::int32_t team_cups = 0, opponent_cups = 0;
  std::int32_t own_cups = 0;
  std::int32_t character = -1;
  std::int32_t cards = 0;  // of that character; 0: they are new
  bool won() const { return team_cups > opponent_cups; }
  // Add no field after these: older games would count it as won coins.
  JSON_FIELDS(booked_at, team, opponent, team_cups, opponent_cups, own_cups, character, cards)
};

struct ProtoLeague {
  std::string team;      // empty: the player isn't in the league yet, and the rest is missing
  std::string fixtures;  // of the player's team in this season, as KRT::AssignWmqInfo reads them
  std::vector<LeagueStanding> standings;
  ResponseCups cups;
  std::optional<LeagueResult> last;
  // Add no field after these: older games would add it to their coins.
  JSON_FIELDS(team, fixtures, standings, cups, last)
};

}  // namespace records
