// When the league plays, and who meets whom. The calendar follows from the date alone, so it is the same for everybody.
// In each round every team has one fixture: three days to collect cups, and a match day. A season ends when each team
// has met all others, and the next one starts at once.
#pragma once
#include <cstdint>

#include "records/league.hpp"

namespace server::league {

inline constexpr int teams = 8, rounds = teams - 1, days = records::fixture_days;  // of a season, and of a round
inline constexpr std::int64_t seconds_per_day = 24 * 3600;

// Rounds are numbered without end. Days begin at midnight UTC, seasons on a Monday.
int round_at(std::int64_t utc);
std::int64_t start_of(int round, int day = 0);
inline int day_at(std::int64_t utc) { return int((utc - start_of(round_at(utc))) / seconds_per_day); }
inline int season_of(int round) { return round - round % rounds; }  // its first round

int opponent_of(int team, int round);
bool is_at_home(int team, int round);
int number_of_match(int team, int round);  // in its season, from 1

// Places in a team. Those that no player takes belong to the server's own men, who collect cups all day.
inline constexpr int places = 5;
int cups_of_place(int place, int team, int round, int day, std::int64_t now);

}  // namespace server::league
