// The league's calendar, what a player hears of it, and what his matches add.
#include "records/league.hpp"

#include <set>

#include "server/master/league_calendar.hpp"
#include "tests/server/master.hpp"

namespace {

using namespace server::league;

constexpr std::int64_t monday = 1797811200;  // 2026-12-21, the first day of a season

TEST(LeagueCalendar, HasARoundOfFourDaysAndASeasonOfSevenRounds) {
  struct {
    const char* when;
    std::int64_t at;
    int round, day;  // of the season, of the round
  } constexpr dates[]{
      {"the last second of a season", monday - 1, 6, 3},
      {"its next second", monday, 0, 0},
      {"a Wednesday evening", monday + 2 * a_day + 20 * 3600, 0, 2},
      {"the match day's last second", monday + 4 * a_day - 1, 0, 3},
      {"the second round", monday + 4 * a_day, 1, 0},
      {"the season's last second", monday + 28 * a_day - 1, 6, 3},
      {"the next season", monday + 28 * a_day, 0, 0},
  };
  for (const auto& [when, at, round, day] : dates) {
    SCOPED_TRACE(when);
    EXPECT_EQ(round_at(at) % rounds, round);
    EXPECT_EQ(day_at(at), day);
    EXPECT_LE(start_of(round_at(at), day), at);
    EXPECT_GT(start_of(round_at(at), day + 1), at);
  }
}

TEST(LeagueCalendar, LetsEachTeamMeetEachOtherOnce) {
  std::set<int> numbers;
  for (int team = 0; team < teams; ++team) {
    std::set<int> met;
    int at_home = 0;
    for (int round = 0; round < rounds; ++round) {
      const int other = opponent_of(team, round);
      EXPECT_NE(other, team);
      EXPECT_EQ(opponent_of(other, round), team);
      EXPECT_NE(is_at_home(team, round), is_at_home(other, round));
      EXPECT_EQ(number_of_match(team, round), number_of_match(other, round));
      met.insert(other), numbers.insert(number_of_match(team, round));
      at_home += is_at_home(team, round);
    }
    EXPECT_EQ(met.size(), std::size_t(rounds));
    EXPECT_THAT(at_home, testing::AnyOf(3, 4));
  }
  EXPECT_EQ(numbers.size(), std::size_t(rounds * teams / 2));
  EXPECT_EQ(*numbers.begin(), 1);
}

}  // namespace
