// Which opponent a search finds, and when.
#include "server/matchmaking/queue.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/runtime/random.hpp"
#include "records/jerseys.hpp"
#include "server/accounts/line_up.hpp"
#include "server/master/first_side.hpp"

using namespace server;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

Search search(int account, std::string tournament = "5000", std::string friends = "") {
  Search who{{.matches = 100}, account, "session" + std::to_string(account)};
  auto& wishes = who.request.matchMakingInfo.emplace();
  wishes.tournamnetId = tournament, wishes.playingWithFriendMatchId = friends, wishes.winPercentage = "0";
  who.request.selectedId = {3, 0, 0, 0, 0};
  return who;
}

Search for_country(int account, std::string own_and_other) {
  auto who = search(account, "7001");
  who.request.matchMakingInfo->countryModeTeamInfo = own_and_other;
  return who;
}

struct Matchmaking : testing::Test {
  Queue queue;
  std::vector<Pairing> pairs;
  std::vector<int> alone;  // accounts whose search ended without an opponent
  double now = 0;

  void SetUp() override {
    queue = Queue();
    pairs.clear();
    queue.found = [this](const Pairing& pair) { pairs.push_back(pair); };
    queue.friend_missing = queue.nobody = [this](const Search& who) { alone.push_back(who.account); };
  }
  void pass(double seconds) { queue.at(now += seconds); }
  std::vector<int> met() const {
    std::vector<int> accounts;
    for (auto& pair : pairs)
      accounts.push_back(pair.player.account), accounts.push_back(pair.opponent ? pair.opponent->account : 0);
    return accounts;
  }
};

TEST_F(Matchmaking, PairsPlayersWhoWantTheSameMatch) {
  struct Case {
    const char* name;
    std::vector<Search> searches;
    std::vector<int> met;
  };
  for (auto& [name, searches, expected] : std::vector<Case>{
           {"the first two", {search(1), search(2), search(3)}, {1, 2}},
           {"an old friend match id doesn't count", {search(1, "5000", "old"), search(2)}, {1, 2}},
           {"friends", {search(1, "7000", "a"), search(2, "7000", "b"), search(3, "7000", "a")}, {1, 3}},
           {"friends meet no others", {search(1, "7000", "a"), search(2, "5000", "a")}, {}},
           {"two countries play each other",
            {for_country(1, "IN|PK"), for_country(2, "IN|PK"), for_country(3, "EN|IN"), for_country(4, "PK|IN")},
            {1, 4}},
       }) {
    SCOPED_TRACE(name);
    SetUp();
    for (auto& who : searches) queue.search(who);
    pass(0);
    EXPECT_EQ(met(), expected);
  }
}

TEST_F(Matchmaking, ALonePlayerGetsANewBot) {
  std::set<std::string> teams;
  for (int i = 0; i < 200; ++i) {
    auto who = search(1);
    who.request.matchMakingInfo->LastPlayedBotTeamId = "2";
    queue.search(who);
    pass(29);
    ASSERT_EQ(pairs.size(), std::size_t(i));
    pass(1);
    teams.insert(pairs.back().bot->id);
  }
  EXPECT_GT(teams.size(), 1u);
  EXPECT_FALSE(teams.contains("2"));
}

// Covers all trophy levels, and players who always choose the same country.
TEST_F(Matchmaking, NoBotRepeatsWithinFiveMatches) {
  rt::seed_random(5);
  for (const bool of_a_country : {false, true})
    for (int trophies : {0, 60, 700, 2200, 9000}) {
      SCOPED_TRACE(std::to_string(trophies) + (of_a_country ? ", of a country" : ""));
      auto who = of_a_country ? for_country(1, "IN|PK") : search(1);
      std::vector<std::string> met;
      for (who.matches = 0; who.matches < 200; ++who.matches, ++trophies) {
        who.session = std::to_string(who.matches), who.trophies = trophies;
        who.met.assign(met.end() - std::min<long>(long(met.size()), 60), met.end());  // as the server remembers it
        const int jersey = who.request.selectedId[0] = who.matches % int(records::jersey_colors.size());
        queue.search(who), pass(30);
        const auto& bot = *pairs.back().bot;
        EXPECT_EQ(std::ranges::count(met.end() - std::min<long>(long(met.size()), 5), met.end(), bot.id), 0)
            << bot.name;
        if (of_a_country) EXPECT_EQ(bot.country, "PK");
        EXPECT_GT(records::apart(jersey, bot.look[0]), records::told_apart) << "the jerseys must differ clearly";
        met.push_back(bot.id);
      }
      if (of_a_country) continue;
      EXPECT_GE(std::set(met.begin(), met.begin() + 30).size(), 20u);
    }
}

TEST_F(Matchmaking, GivesABotSoonerWhenNobodyElseIsThere) {
  queue.company = [](int account) { return account == 1 ? records::Company::nobody : records::Company::rests; };
  queue.search(search(1)), pass(6);
  EXPECT_THAT(met(), ElementsAre(1, 0));
  queue.search(search(2)), pass(6);
  EXPECT_EQ(pairs.size(), 1u);
  queue.search(search(3)), pass(0);
  EXPECT_THAT(met(), ElementsAre(1, 0, 2, 3));
}

TEST_F(Matchmaking, TheFinalRequestGetsABotAtOnce) {
  queue.rules.bot_after = 1000;
  queue.search(search(1));
  pass(50);
  queue.want_bot(1);
  queue.search(search(2));
  pass(0);
  EXPECT_THAT(met(), ElementsAre(1, 0));
  queue.rules.opponents = Queue::Rules::none;
  queue.want_bot(2);
  pass(0);
  EXPECT_THAT(alone, ElementsAre(2));
}

TEST_F(Matchmaking, WaitsLongerForAFriendAndSendsNoBot) {
  queue.search(search(1, "7000", "a"));
  queue.want_bot(1);
  pass(149);
  EXPECT_THAT(alone, IsEmpty());
  pass(1);
  EXPECT_THAT(alone, ElementsAre(1));
  EXPECT_THAT(pairs, IsEmpty());
}

TEST_F(Matchmaking, OneAccountSearchesOnce) {
  auto again = search(1);
  queue.search(search(1));
  pass(20);
  queue.search(again);
  pass(10);
  EXPECT_EQ(pairs.size(), 1u) << "the same session keeps its place";
  queue.search(search(1));
  pass(20);
  again.session = "new", again.from = "10.0.0.66";
  queue.search(again);
  queue.leave(1, "session1");
  pass(10);
  EXPECT_EQ(pairs.size(), 1u) << "a new session starts to wait again, also from another address";
  pass(20);
  EXPECT_EQ(pairs.size(), 2u);
}

TEST_F(Matchmaking, ANewPlayersOpponentsGetStronger) {
  std::vector<int> trophies;
  auto who = search(1);
  for (who.matches = 0; who.matches < first_matches; ++who.matches) {
    who.session = std::to_string(who.matches);
    who.trophies = 31 * who.matches;
    queue.search(who);
    pass(30);
    trophies.push_back(pairs.back().bot->trophies);
    if (who.matches == 0)
      EXPECT_TRUE(pairs.back().player_is_master && !pairs.back().match_fix) << "the player's to win";
    who.met.push_back(pairs.back().bot->id);
  }
  EXPECT_TRUE(std::ranges::is_sorted(trophies, std::less_equal())) << "each is stronger than the last";
  EXPECT_EQ(trophies.size(), 3u);
}

TEST_F(Matchmaking, ABotBatsFirstUnlessThePlayerReachesAnyScore) {
  struct {
    const char* name;
    int matches, in_a_row;
    double runs_a_ball, bats_first;  // the share of matches
    bool bot_means_to_win;
  } cases[]{
      {"the first match is easy to win", 0, 0, 3.3, 1, false},
      {"the player's bowling decides the target", 1, 1, 1.3, 0, true},
      {"a strong batter mostly defends a score", 100, 3, 3.3, 3 / 4., true},
      {"one defeat changes nothing", 100, -1, 1.3, 0, true},
      {"a weak batter doesn't lose three in a row", 100, -2, 1.3, 1, false},
      {"a strong batter may", 100, -2, 3.3, 3 / 4., true},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    SetUp();
    rt::seed_random(5);
    constexpr int times = 1000;
    int first = 0, means_to_win = 0;
    for (int i = 0; i < times; ++i) {
      auto who = search(1);
      who.matches = c.matches, who.in_a_row = c.in_a_row, who.runs_a_ball = c.runs_a_ball;
      queue.search(who), pass(30);
      first += pairs.back().player_is_master, means_to_win += pairs.back().match_fix;
    }
    EXPECT_NEAR(first, c.bats_first * times, c.bats_first == 3 / 4. ? 50 : 0);
    EXPECT_EQ(means_to_win, c.bot_means_to_win * times);
  }
}

TEST(Bots, RarelyUseThePlayersCharacters) {
  rt::seed_random(5);
  const std::vector<std::int32_t> own{24, 13, 34, 27, 77, 0, 9, 55};
  std::vector<std::string> met;
  int against_them = 0;
  constexpr int matches = 100;
  for (int i = 0; i < matches; ++i) {
    const BotTeam& bot = bot_for(1300 + 20 * i, 60 + i, met, own);
    against_them += std::ranges::any_of(own, [&](int man) { return std::ranges::count(bot.side.tmChar, man) > 0; });
    met.push_back(bot.id);
  }
  EXPECT_LT(against_them, matches / 4);
  EXPECT_GT(std::set(met.begin(), met.end()).size(), 25u) << "there is still enough variety";
}

TEST(Bots, HaveValidAndUniqueTeams) {
  std::set<int> accounts;
  std::set<std::string> names;
  for (auto& team : bot_teams()) {
    SCOPED_TRACE(team.name);
    EXPECT_EQ(fault(LineUp::of(team.side), [](int) { return true; }), std::nullopt);
    EXPECT_EQ(team.look.size(), 5u);
    EXPECT_LT(team.account(), 0);
    EXPECT_EQ(std::ranges::count_if(team.side.field, [](auto& man) { return std::stoi(*man.p) / 10 == 1; }), 3)
        << "as many fielders outside the circle as players may place there";
    for (int man : first_side().tmChar)
      EXPECT_FALSE(std::ranges::count(team.side.tmChar, man)) << "the player has " << man << ", too";
    for (int man : team.side.tmChar)
      if (team.trophies < 900) EXPECT_LT(rarity_of(man), 3) << "a legend in a small arena: " << man;
    accounts.insert(team.account()), names.insert(team.name);
  }
  EXPECT_GE(accounts.size(), 60u);
  EXPECT_EQ(accounts.size(), bot_teams().size());
  EXPECT_EQ(names.size(), bot_teams().size());
}

TEST(LineUps, AreValidated) {
  LineUp sound{{36, 38, 33, 26, 77, 62, 53, 71}, 77, {}};
  for (auto [character, position] : std::map<int, int>{{36, 2}, {38, 6}, {33, 11}, {26, 14}, {62, 18}, {53, 22}})
    sound.field.push_back({std::to_string(character), std::to_string(position), "0.5"});
  const auto owned = [](int character) { return character != 79; };
  EXPECT_EQ(fault(sound, owned), std::nullopt);
  const std::vector<std::pair<const char*, std::function<void(LineUp&)>>> faults{
      {"a side has eight different characters", [](auto& side) { side.characters[0] = 38; }},
      {"a side has eight different characters", [](auto& side) { side.characters.pop_back(); }},
      {"character 200 isn't his", [](auto& side) { side.characters[0] = 200; }},
      {"character 79 isn't his", [](auto& side) { side.characters[1] = 79; }},
      {"the keeper isn't in the side", [](auto& side) { side.keeper = 5; }},
      {"a side has six fielders", [](auto& side) { side.field.pop_back(); }},
      {"fielder 1 isn't in the side", [](auto& side) { side.field[0].character = "1"; }},
      {"nobody can stand on position 5", [](auto& side) { side.field[0].position = "5"; }},
      {"nobody can stand on position 2x", [](auto& side) { side.field[0].position = "2x"; }},
      {"the distance nan is no part of the field", [](auto& side) { side.field[0].distance = "nan"; }},
      {"the distance 1.5 is no part of the field", [](auto& side) { side.field[0].distance = "1.5"; }},
  };
  for (auto& [reason, spoil] : faults) {
    auto side = sound;
    spoil(side);
    EXPECT_EQ(fault(side, owned), reason);
  }
}

}  // namespace
