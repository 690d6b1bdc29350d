#include "server/master/league_calendar.hpp"

#include <algorithm>
#include <cstdlib>

namespace server::league {

constexpr std::int64_t first_monday = 4 * seconds_per_day;

int round_at(std::int64_t utc) { return int((utc - first_monday) / (days * seconds_per_day)); }
std::int64_t start_of(int round, int day) {
  return first_monday + (std::int64_t(round) * days + day) * seconds_per_day;
}

// A round robin: the last team stays in its place while the others move on around it, one seat a round. The team across
// from it plays it, and the others play the team that they face.
static int seat(int team, int round) { return (team - round % rounds + rounds) % rounds; }
int opponent_of(int team, int round) {
  constexpr int fixed_team = teams - 1;
  if (team == fixed_team) return round % rounds;
  if (seat(team, round) == 0) return fixed_team;
  return (2 * (round % rounds) - team + 2 * rounds) % rounds;
}
bool is_at_home(int team, int round) {
  const int other = opponent_of(team, round);
  return ((team + other) % 2 == 1) == (team < other);
}
int number_of_match(int team, int round) {
  const int other = opponent_of(team, round), seated = seat(std::min(team, other), round);
  const int pair = std::max(team, other) == teams - 1 ? 0 : std::min(seated, rounds - seated);
  return round % rounds * (teams / 2) + pair + 1;
}

static std::uint64_t hash(std::uint64_t value) {  // a hash: the same for everybody, forever
  value += 0x9e3779b97f4a7c15;
  value = (value ^ (value >> 30)) * 0xbf58476d1ce4e5b9;
  value = (value ^ (value >> 27)) * 0x94d049bb133111eb;
  return value ^ (value >> 31);
}
// Some of these men are keener than others, and each has worse days: 2 to 5 cups a day, 15 in a round on average.
int cups_of_place(int place, int team, int round, int day, std::int64_t now) {
  const auto member = (std::uint64_t(round) * teams + team) * places + place, member_day = member * days + day;
  const int eagerness = int(hash(member) % 3), good_form = hash(member_day + (1ull << 40)) % 4 != 0;
  const std::int64_t elapsed = now - start_of(round, day);
  int cups = 0;
  for (int match = 0; match < 2 + eagerness + good_form; ++match)
    cups += std::int64_t(hash(member_day * 5 + match + (1ull << 50)) % seconds_per_day) < elapsed;
  return cups;
}

}  // namespace server::league
