#include "server/master/league_calendar.hpp"

#include <algorithm>
#include <cstdlib>

namespace server::league {

constexpr std::int64_t first_monday = 4 * a_day;

int round_at(std::int64_t utc) { return int((utc - first_monday) / (days * a_day)); }
std::int64_t start_of(int round, int day) { return first_monday + (std::int64_t(round) * days + day) * a_day; }

// A round robin: the last team stays in its place while the others move on around it, one seat a round. The team across
// from it plays it, and the others play the team that they face.
static int seat(int team, int round) { return (team - round % rounds + rounds) % rounds; }
int opponent_of(int team, int round) {
  constexpr int stays = teams - 1;
  if (team == stays) return round % rounds;
  if (seat(team, round) == 0) return stays;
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

static std::uint64_t lot(std::uint64_t of) {  // a hash: the same for everybody, forever
  of += 0x9e3779b97f4a7c15;
  of = (of ^ (of >> 30)) * 0xbf58476d1ce4e5b9;
  of = (of ^ (of >> 27)) * 0x94d049bb133111eb;
  return of ^ (of >> 31);
}
// Some of these men are keener than others, and each has worse days: 2 to 5 cups a day, 15 in a round on average.
int cups_of_place(int place, int team, int round, int day, std::int64_t now) {
  const auto man = (std::uint64_t(round) * teams + team) * places + place, days_work = man * days + day;
  const int keen = int(lot(man) % 3), form = lot(days_work + (1ull << 40)) % 4 != 0;
  const std::int64_t gone = now - start_of(round, day);
  int cups = 0;
  for (int match = 0; match < 2 + keen + form; ++match)
    cups += std::int64_t(lot(days_work * 5 + match + (1ull << 50)) % a_day) < gone;
  return cups;
}

}  // namespace server::league
