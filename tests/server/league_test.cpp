// The league's calendar, the data that a player gets, and the points that matches add.
#include "records/league.hpp"

#include <set>

#include "server/master/league_calendar.hpp"
#include "tests/server/master.hpp"

namespace {

using namespace server::league;

constexpr std::int64_t monday = 1797811200;  // 2026-12-21, the first day of a season

TEST(LeagueCalendar, HasFourDayRoundsAndSevenRoundSeasons) {
  struct {
    const char* name;
    std::int64_t time;
    int round, day;  // of the season, of the round
  } constexpr dates[]{
      {"the last second of a season", monday - 1, 6, 3},
      {"its next second", monday, 0, 0},
      {"a Wednesday evening", monday + 2 * seconds_per_day + 20 * 3600, 0, 2},
      {"the match day's last second", monday + 4 * seconds_per_day - 1, 0, 3},
      {"the second round", monday + 4 * seconds_per_day, 1, 0},
      {"the season's last second", monday + 28 * seconds_per_day - 1, 6, 3},
      {"the next season", monday + 28 * seconds_per_day, 0, 0},
  };
  for (const auto& [name, time, round, day] : dates) {
    SCOPED_TRACE(name);
    EXPECT_EQ(round_at(time) % rounds, round);
    EXPECT_EQ(day_at(time), day);
    EXPECT_LE(start_of(round_at(time), day), time);
    EXPECT_GT(start_of(round_at(time), day + 1), time);
  }
}

TEST(LeagueCalendar, PairsAllTeamsOnce) {
  std::set<int> numbers;
  for (int team = 0; team < teams; ++team) {
    std::set<int> opponents;
    int at_home = 0;
    for (int round = 0; round < rounds; ++round) {
      const int other = opponent_of(team, round);
      EXPECT_NE(other, team);
      EXPECT_EQ(opponent_of(other, round), team);
      EXPECT_NE(is_at_home(team, round), is_at_home(other, round));
      EXPECT_EQ(number_of_match(team, round), number_of_match(other, round));
      opponents.insert(other);
      numbers.insert(number_of_match(team, round));
      at_home += is_at_home(team, round);
    }
    EXPECT_EQ(opponents.size(), std::size_t(rounds));
    EXPECT_THAT(at_home, testing::AnyOf(3, 4));
  }
  EXPECT_EQ(numbers.size(), std::size_t(rounds * teams / 2));
  EXPECT_EQ(*numbers.begin(), 1);
}

struct PlayerLeague : Master {
  const int rid = sign_in("league").Rid;
  PlayerLeague() { set_time(0, 1); }

  // Sets the clock to a day and second of the season.
  void set_time(int day, std::int64_t second = 0) {
    world.now.utc = std::chrono::sys_seconds(std::chrono::seconds(monday + day * seconds_per_day + second));
  }
  void run_account_order(const std::string& order) {
    server::run_order(*server, "account " + std::to_string(rid) + " " + order);
  }
  ProtoLeague league() { return read<ProtoLeague>(5, 105, rid); }
  ProtoResources balances() { return read<ProtoResources>(5, 47, rid); }
  // Reports a match that meets this many of the three objectives.
  void report_match(int objectives, std::int64_t end_time) {
    ReqUpdatePlayerStatsProto match;
    match.rId = std::to_string(rid);
    match.IsNormalmatch = "1";
    match.ended_at = std::to_string(end_time);
    match.win_Loss = objectives > 0 ? "1" : "0";
    match.nof_4s = objectives > 1 ? "20" : "0";
    match.w_Taken = objectives > 2 ? "8" : "0";
    EXPECT_TRUE(ask(5, 76, rid, write_proto(match)).Status);
  }
  std::int64_t now() const { return server->utc(); }
};

TEST_F(PlayerLeague, StartsInTheSecondArenaDuringAFixture) {
  set_time(1, 3600);
  report_match(3, now());
  EXPECT_EQ(league().team, "");
  EXPECT_EQ(league().fixtures, "");
  run_account_order("trophies=450");
  const auto season = read<ProtoClientConfiguration>(1, 2);
  EXPECT_EQ(season.WMQ_START_DATE, monday);
  EXPECT_EQ(season.WMQ_END_DATE, monday + 28 * seconds_per_day);
  const ProtoLeague player_league = league();
  EXPECT_EQ(std::string(read<ProtoPlayerInformationResponse>(2, 8, rid).UserInfo.team), player_league.team);
  EXPECT_NE(player_league.team, "");
  EXPECT_EQ(std::ranges::count(player_league.fixtures, '('), rounds);
  EXPECT_EQ(player_league.standings.size(), std::size_t(teams));
  EXPECT_EQ(player_league.cups.d1Cups + "," + player_league.cups.d2Cups + "," + player_league.cups.d3Cups, "99,0,");
  EXPECT_GT(std::stoi(player_league.cups.playerTeamCups), places) << "the team has played without the player";
  EXPECT_FALSE(player_league.last) << "the player hasn't played a fixture yet";
  run_account_order("trophies=0");
  EXPECT_EQ(league().team, player_league.team) << "the team never changes";
}

TEST_F(PlayerLeague, CountsAMatchOnceOnItsOwnDay) {
  run_account_order("league=DUN");
  set_time(0, 7200);
  const int before = std::stoi(league().cups.playerTeamCups);
  const auto first = now();
  report_match(2, first);
  report_match(2, first);
  EXPECT_EQ(league().cups.d1Cups, "2");
  EXPECT_EQ(std::stoi(league().cups.playerTeamCups), before + 2);
  report_match(0, first + 1);
  report_match(1, first + 2);
  report_match(3, first + 3);
  EXPECT_EQ(league().cups.d1Cups, "5") << "five a day are the limit";
  EXPECT_EQ(std::stoi(league().cups.playerTeamCups), before + 5);
  set_time(1, 60);
  report_match(3, monday + seconds_per_day - 60);
  EXPECT_EQ(league().cups.d2Cups, "0") << "the match was yesterday's";
  report_match(3, 0);
  EXPECT_EQ(league().cups.d2Cups, "3") << "older clients don't send the time";
  for (int second = 0; second < 100; ++second) {
    report_match(3, second + 1);
    report_match(3, now() - second);
  }
  EXPECT_EQ(league().cups.d2Cups, "5");
  EXPECT_LT(*server->accounts.db.scalar<int>("SELECT count(*) FROM league_cups"), 10)
      << "or forged reports would fill the disk";
}

TEST_F(PlayerLeague, AcceptsTheLastMatchFromAPhoneWithAFastClock) {
  run_account_order("league=DUN");
  set_time(days, -10);
  const auto last = now() + 30;
  report_match(2, last);
  report_match(2, last);
  EXPECT_EQ(league().cups.d4Cups, "2");
  set_time(days);
  league();
  EXPECT_EQ(server->accounts.db.scalar<int>("SELECT cups FROM league_places WHERE result != ''"), 2);
}

TEST_F(PlayerLeague, PaysAFixturesRewardOnce) {
  set_time(5);
  const auto cards = [&](int character) {
    int count = -1;
    for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars)
      if (one.cId == std::to_string(character)) count = std::stoi(*one.nOfFreeCard);
    return count;
  };
  run_account_order("fixture=won");
  const auto won = league().last.value();
  EXPECT_TRUE(won.won());
  EXPECT_EQ(won.own_cups, 12);
  EXPECT_EQ(won.cards, 0) << "the character is new";
  EXPECT_EQ(cards(won.character), 0);
  EXPECT_EQ(write_json(league().last.value()), write_json(won)) << "the first answer may have been lost";
  EXPECT_EQ(cards(won.character), 0);
  set_time(9);
  EXPECT_FALSE(league().last) << "or a new device would present the character again";

  const auto coins = balances().Coins;
  run_account_order("fixture=lost");
  set_time(40);  // the player returns weeks later
  EXPECT_FALSE(league().last);
  EXPECT_EQ(balances().Coins, coins);
  run_account_order("fixture=won");
  set_time(80);
  const auto late = league().last.value();
  report_match(3, monday + seconds_per_day);
  EXPECT_EQ(league().last->booked_at, late.booked_at) << "that fixture is over";
}

TEST_F(PlayerLeague, AnnouncesADifferentCharacterEachFixture) {
  run_account_order("trophies=450");
  std::string last;
  for (int round = 0; round < 40; ++round) {
    set_time(round * days);
    std::string character;
    const std::string fixtures = league().fixtures;
    for (const auto fixture : rt::split(fixtures, ','))
      if (const auto fields = rt::split(fixture, '%'); fields.size() > 8 && fields[8] != "-1") character = fields[8];
    EXPECT_NE(character, "");
    EXPECT_NE(std::exchange(last, character), character) << "the last one may have been won";
  }
}

TEST_F(PlayerLeague, GivesNothingWithoutAContribution) {
  for (int round = 0; round < rounds; ++round) {
    set_time(4 * round + 3, seconds_per_day - 60);  // the team has won some of its fixtures without the player
    run_account_order("league=DUN");
    set_time(4 * (round + 1));
    EXPECT_FALSE(league().last) << round;
  }
}

TEST_F(PlayerLeague, ShowsAllPlayersTheSameLastFixture) {
  const int teammate = sign_in("mate").Rid;
  for (int day = 24; day < 28; ++day) {
    set_time(day, 7200);
    run_account_order(day < 27 ? "league=DUN cups=5" : "cups=2");
    server::run_order(*server, "account " + std::to_string(teammate) + " league=DUN cups=5");
  }
  set_time(28, 60);                                     // the next season has begun
  report_match(3, monday + 28 * seconds_per_day - 60);  // played in the old season, but reported only now
  const auto first = read<ProtoLeague>(5, 105, teammate).last.value(), second = league().last.value();
  EXPECT_EQ(first.own_cups, 20);
  EXPECT_EQ(second.own_cups, 20);
  EXPECT_EQ(second.team_cups, first.team_cups);
  const auto cups_so_far = [&] {
    for (auto& row : read<ProtoLeague>(5, 105, teammate).standings)
      if (row.tm == "DUN") return row.tc;
    return std::string();
  };
  set_time(32, 60);  // the season's first fixture is over
  report_match(3, monday + 29 * seconds_per_day);
  league();
  const auto before = cups_so_far();
  report_match(3, monday + 29 * seconds_per_day + 5);
  EXPECT_EQ(cups_so_far(), before) << "that fixture is over";
}

}  // namespace
