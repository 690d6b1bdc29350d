// The league event: teams play fixtures of three collecting days and a match day, and their players' matches add cups.
#pragma once
#include <array>

#include "records/record.hpp"

namespace records {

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

// A fixture that he has helped to win. Whom it has brought is on his account already.
struct LeagueResult {
  std::int64_t booked_at = 0;  // UTC in seconds; it tells one result from another
  std::string team, opponent;
  std::int32_t team_cups = 0, opponent_cups = 0;
  std::int32_t own_cups = 0;
  std::int32_t character = -1;
  std::int32_t cards = 0;  // of him; 0: he is new
  bool won() const { return team_cups > opponent_cups; }
  // No field may follow: older games would tell it as won coins.
  JSON_FIELDS(booked_at, team, opponent, team_cups, opponent_cups, own_cups, character, cards)
};

struct ProtoLeague {
  std::string team;      // empty: he isn't in the league yet, and all else is missing
  std::string fixtures;  // his team's in this season, as KRT::AssignWmqInfo reads them
  std::vector<LeagueStanding> standings;
  ResponseCups cups;
  std::optional<LeagueResult> last;
  // No field may follow: older games would add it to their coins.
  JSON_FIELDS(team, fixtures, standings, cups, last)
};

}  // namespace records
