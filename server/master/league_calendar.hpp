// When the league plays, and who meets whom: one calendar for all, worked out from the date alone. In each round every
// team has a fixture of three collecting days and a match day; a season is over when each has met all others, and the
// next one follows at once.
#pragma once
#include <cstdint>

namespace server::league {

inline constexpr int teams = 8, rounds = teams - 1, days = 4;  // of a season, and of a round
inline constexpr std::int64_t a_day = 24 * 3600;

// Rounds are counted on and on. A day begins at midnight, UTC, and a season on a Monday.
int round_at(std::int64_t utc);
std::int64_t start_of(int round, int day = 0);
inline int day_at(std::int64_t utc) { return int((utc - start_of(round_at(utc))) / a_day); }
inline int season_of(int round) { return round - round % rounds; }  // its first round

int opponent_of(int team, int round);
bool is_at_home(int team, int round);
int number_of_match(int team, int round);  // in its season, from 1

// A team has so many places. Those that no player takes belong to the server's own men, who add cups all day long.
inline constexpr int places = 5;
int cups_of_place(int place, int team, int round, int day, std::int64_t now);

}  // namespace server::league
