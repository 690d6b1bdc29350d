// Which opponent a search finds, and when.
#include "server/matchmaking/queue.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/runtime/random.hpp"
#include "records/jerseys.hpp"
#include "records/line_up.hpp"
#include "server/master/first_side.hpp"

using namespace server;
using records::line_up_problem, records::LineUp;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Builds a search that has 100 matches behind it, so the beginner rules stay out of tests that
// don't set matches themselves. The session follows from the account: two calls with account 1
// both give "session1", and count as the same session for the queue.
Search search(int account, std::string tournament = "5000", std::string friends = "") {
  Search result{{.matches = 100}, account, "session" + std::to_string(account)};
  auto& match_info = result.request.matchMakingInfo.emplace();
  match_info.tournamnetId = tournament;
  match_info.playingWithFriendMatchId = friends;
  match_info.winPercentage = "0";
  result.request.selectedId = {3, 0, 0, 0, 0};
  return result;
}

// The text names the player's own country first and the wanted opponent's second, so "IN|PK" fits
// "PK|IN" but not another "IN|PK".
Search for_country(int account, std::string own_and_other) {
  auto result = search(account, "7001");
  result.request.matchMakingInfo->countryModeTeamInfo = own_and_other;
  return result;
}

// The queue reports through its callbacks, and the fixture collects what they say in pairs and
// unmatched. Some tests call SetUp again between cases. That replaces the queue and clears pairs,
// but unmatched and now keep their values.
struct Matchmaking : testing::Test {
  Queue queue;
  std::vector<Pairing> pairs;
  std::vector<int> unmatched;  // accounts whose search ended without an opponent
  double now = 0;

  void SetUp() override {
    queue = Queue();
    pairs.clear();
    // The handlers are set after the assignment to queue, which would otherwise replace them with
    // those of a new queue.
    queue.on_pair = [this](const Pairing& pair) { pairs.push_back(pair); };
    // Both ways to end without an opponent land in one list, so a test sees who was left alone but
    // not which handler was called.
    queue.on_friend_missing = queue.on_no_opponent = [this](const Search& who) { unmatched.push_back(who.account); };
  }
  // With 0 seconds the clock stands still, but the queue still gets its turn to pair the searches
  // that are waiting.
  void run_for(double seconds) { queue.advance_to(now += seconds); }
  // Gives two numbers for a pairing, the player and then the opponent, with 0 in place of a bot. A
  // bot for account 1 followed by a match of 2 and 3 reads 1, 0, 2, 3.
  std::vector<int> paired_accounts() const {
    std::vector<int> accounts;
    for (auto& pair : pairs) {
      accounts.push_back(pair.player.account);
      accounts.push_back(pair.opponent ? pair.opponent->account : 0);
    }
    return accounts;
  }
};

TEST_F(Matchmaking, PairsPlayersWhoWantTheSameMatch) {
  struct Case {
    const char* name;
    std::vector<Search> searches;
    std::vector<int> expected;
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
    // The whole list is entered before the clock is advanced, so the queue chooses among the
    // searches together. In the friends case, 1 and 3 share the id "a" and must meet although 2
    // came in between.
    for (auto& player : searches) queue.search(player);
    run_for(0);
    EXPECT_EQ(paired_accounts(), expected);
  }
}

TEST_F(Matchmaking, ALonePlayerGetsANewBot) {
  std::set<std::string> teams;
  for (int i = 0; i < 200; ++i) {
    auto player = search(1);
    player.request.matchMakingInfo->LastPlayedBotTeamId = "2";
    queue.search(player);
    run_for(29);
    // After 29 seconds the number of pairs is still that of the finished rounds, and the next
    // second brings the bot. In round 0 this means no pair after 29 seconds and one after 30.
    ASSERT_EQ(pairs.size(), std::size_t(i));
    run_for(1);
    teams.insert(pairs.back().bot->id);
  }
  EXPECT_GT(teams.size(), 1u);
  // The search names "2" as the last bot team it met, so that team must not turn up in 200 rounds,
  // while the line above demands that more than one other team does.
  EXPECT_FALSE(teams.contains("2"));
}

// Covers all trophy levels, and players who always choose the same country.
TEST_F(Matchmaking, NoBotRepeatsWithinFiveMatches) {
  // A fixed seed makes the choice of bots repeatable, so a failure shows up again in the next run.
  rt::seed_random(5);
  for (const bool is_country_match : {false, true})
    for (int trophies : {0, 60, 700, 2200, 9000}) {
      SCOPED_TRACE(std::to_string(trophies) + (is_country_match ? ", of a country" : ""));
      auto player = is_country_match ? for_country(1, "IN|PK") : search(1);
      std::vector<std::string> met_bots;
      // Trophies rise by one with the match, so a start at 700 covers 700 to 899.
      for (player.matches = 0; player.matches < 200; ++player.matches, ++trophies) {
        player.session = std::to_string(player.matches);
        player.trophies = trophies;
        // Hands over the last 60 bots at most. The minimum keeps the iterator inside the list:
        // after 10 matches it goes back 10 places, not 60.
        player.met_bots.assign(met_bots.end() - std::min<long>(long(met_bots.size()), 60),
                               met_bots.end());  // as the server remembers it
        // The jersey moves on by one colour a match and starts again after the last, so 200
        // matches try the colours in turn against the bots' jerseys.
        const int jersey = player.request.selectedId[0] = player.matches % int(records::jersey_colors.size());
        queue.search(player);
        run_for(30);
        const auto& bot = *pairs.back().bot;
        // Looks at up to five bots before this one. The new bot is added to the list only at the
        // end of the round, or it would be counted as its own repeat.
        EXPECT_EQ(std::ranges::count(met_bots.end() - std::min<long>(long(met_bots.size()), 5), met_bots.end(), bot.id),
                  0)
            << bot.name;
        if (is_country_match) EXPECT_EQ(bot.country, "PK");
        EXPECT_GT(records::color_distance(jersey, bot.look[0]), records::min_color_distance)
            << "the jerseys must differ clearly";
        met_bots.push_back(bot.id);
      }
      // The check for variety below is left out for country matches, where the opponents must come
      // from one country.
      if (is_country_match) continue;
      EXPECT_GE(std::set(met_bots.begin(), met_bots.begin() + 30).size(), 20u);
    }
}

TEST_F(Matchmaking, GivesABotSoonerWhenNobodyElseIsThere) {
  // The handler tells the queue that nobody is likely to come for account 1, while for the others
  // somebody is idle. Account 1 therefore gets a bot within 6 seconds, and account 2 still waits
  // after 6 and meets account 3.
  queue.likeliest_opponent_activity = [](int account) {
    return account == 1 ? records::PossibleOpponent::none : records::PossibleOpponent::idle;
  };
  queue.search(search(1));
  run_for(6);
  EXPECT_THAT(paired_accounts(), ElementsAre(1, 0));
  queue.search(search(2));
  run_for(6);
  EXPECT_EQ(pairs.size(), 1u);
  queue.search(search(3));
  run_for(0);
  EXPECT_THAT(paired_accounts(), ElementsAre(1, 0, 2, 3));
  queue.search(search(4));
  run_for(49);
  EXPECT_EQ(pairs.size(), 3u) << "phones give up after 50 seconds";
}

TEST_F(Matchmaking, TheFinalRequestGetsABotAtOnce) {
  // A wait of 1000 seconds rules out the ordinary bot, so the one that account 1 gets after 50
  // seconds must come from request_bot. Account 2 enters before the clock is advanced, and is
  // still not taken as the opponent.
  queue.rules.bot_wait_seconds = 1000;
  queue.search(search(1));
  run_for(50);
  queue.request_bot(1);
  queue.search(search(2));
  run_for(0);
  EXPECT_THAT(paired_accounts(), ElementsAre(1, 0));
  // Where the rules allow no opponents, the same request ends the search through a handler instead
  // of sending a bot.
  queue.rules.opponents = Queue::Rules::none;
  queue.request_bot(2);
  run_for(0);
  EXPECT_THAT(unmatched, ElementsAre(2));
}

TEST_F(Matchmaking, WaitsLongerForAFriendAndSendsNoBot) {
  queue.search(search(1, "7000", "a"));
  // This request must have no effect: the search stays open for 150 seconds and then ends in
  // unmatched, with no pairing.
  queue.request_bot(1);
  run_for(149);
  EXPECT_THAT(unmatched, IsEmpty());
  run_for(1);
  EXPECT_THAT(unmatched, ElementsAre(1));
  EXPECT_THAT(pairs, IsEmpty());
}

TEST_F(Matchmaking, OneAccountSearchesOnce) {
  // Carries the same session as search(1), so sending it after 20 seconds is a repetition. The bot
  // comes 10 seconds later, 30 after the first request.
  auto repeated = search(1);
  queue.search(search(1));
  run_for(20);
  queue.search(repeated);
  run_for(10);
  EXPECT_EQ(pairs.size(), 1u) << "the same session keeps its place";
  queue.search(search(1));
  run_for(20);
  repeated.session = "new";
  repeated.address = "10.0.0.66";
  queue.search(repeated);
  // Names the old session, so it must not take away the new one that has just replaced it. If it
  // did, the second pair at the end would be missing.
  queue.remove(1, "session1");
  run_for(10);
  EXPECT_EQ(pairs.size(), 1u) << "a new session starts to wait again, also from another address";
  run_for(20);
  EXPECT_EQ(pairs.size(), 2u);
}

TEST_F(Matchmaking, ANewPlayersOpponentsGetStronger) {
  std::vector<int> trophies;
  auto player = search(1);
  for (player.matches = 0; player.matches < beginner_matches; ++player.matches) {
    player.session = std::to_string(player.matches);
    player.trophies = 31 * player.matches;
    queue.search(player);
    run_for(30);
    trophies.push_back(pairs.back().bot->trophies);
    player.met_bots.push_back(pairs.back().bot->id);
  }
  // With less_equal, is_sorted also rejects equal neighbours: 40, 40 fails and 40, 41 passes. The
  // trophies must therefore rise strictly.
  EXPECT_TRUE(std::ranges::is_sorted(trophies, std::less_equal())) << "each is stronger than the last";
  EXPECT_EQ(trophies.size(), 3u);
}

TEST_F(Matchmaking, AnOpponentSuitsThePlayer) {
  using enum Opponent;
  using enum Chase;
  struct {
    const char* name;
    int matches, defeats, streak;
    double runs_per_ball;
    // The opponent that bots are chosen for. Where a case says anybody, a beaten_player is
    // accepted as well.
    Opponent meets;
    Chase usual_chase;
    // If it equals usual_chase, the chase must be the same in all 1000 matches, and the count at
    // the end is skipped.
    Chase harder_chase;  // in three of five matches
  } cases[]{
      {"the beginner's match says little", 0, 0, 0, 4, strong_batter, falls_short, falls_short},
      {"six victories may have been luck", 6, 0, 6, 1.3, anybody, falls_short, falls_short},
      {"who wins more than two of three can lose", 100, 31, 1, 1.3, anybody, falls_short, by_run_rate},
      {"... a strong batter, too", 100, 31, -1, 2.2, strong_batter, falls_short, by_run_rate},
      {"bowling decides how large targets are chased", 100, 32, 1, 3, strong_batter, by_run_rate, by_run_rate},
      {"nobody loses many matches in a row", 100, 20, -2, 3, beaten_player, falls_short, falls_short},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    SetUp();
    rt::seed_random(5);
    constexpr int matches = 1000;
    int harder_count = 0;
    for (int i = 0; i < matches; ++i) {
      auto who = search(1);
      who.matches = c.matches;
      who.defeats = c.defeats;
      who.streak = c.streak;
      who.runs_per_ball = c.runs_per_ball;
      who.trophies = 4 * i;
      who.met_bots = {"1", "2", "104", "109", "114"};  // a beginner may have left a match
      queue.search(who);
      run_for(30);
      const Chase chase = pairs.back().chase;
      ASSERT_TRUE(chase == c.usual_chase || chase == c.harder_chase);
      harder_count += chase != c.usual_chase;
      const Opponent meets = pairs.back().bot->meets;
      ASSERT_TRUE(meets == c.meets || (c.meets == anybody && meets == beaten_player)) << pairs.back().bot->id;
    }
    // Three of five in 1000 matches are 600, so 550 to 650 harder chases pass.
    if (c.usual_chase != c.harder_chase) EXPECT_NEAR(harder_count, 0.6 * matches, 50);
  }
}

TEST_F(Matchmaking, PlayersMostlyBatFirstAgainstBots) {
  // The letters stand for matches 0 to 6: p if the player is master, b if the bot is. At 1.3 runs
  // a ball the bot gets matches 2 and 5, one in three, and at 2.5 runs a ball it gets none.
  for (const auto& [runs_per_ball, expected] : {std::pair(1.3, "ppbppbp"), std::pair(2.5, "ppppppp")}) {
    std::string first;
    for (int match = 0; match < 7; ++match) {
      auto who = search(1);
      who.matches = match;
      who.runs_per_ball = runs_per_ball;
      queue.search(who);
      run_for(30);
      first += pairs.back().player_is_master ? 'p' : 'b';
    }
    EXPECT_EQ(first, expected) << runs_per_ball << " runs a ball";
  }
}

TEST(Bots, RarelyUseThePlayersCharacters) {
  const std::vector<std::int32_t> own{24, 13, 34, 27, 77, 0, 9, 55};
  for (const Opponent player : {Opponent::anybody, Opponent::strong_batter}) {
    rt::seed_random(5);
    std::vector<std::string> met;
    int with_shared_characters = 0;
    constexpr int matches = 100;
    for (int i = 0; i < matches; ++i) {
      const BotTeam& bot = bot_for(player, 1300 + 20 * i, 60 + i, met, own);
      // Adds 1 for a team that shares a character with the player, however many it shares. Fewer
      // than 25 of the 100 teams may do so.
      with_shared_characters +=
          std::ranges::any_of(own, [&](int character) { return std::ranges::count(bot.side.tmChar, character) > 0; });
      met.push_back(bot.id);
    }
    EXPECT_LT(with_shared_characters, matches / 4);
    constexpr std::size_t always_free_to_choose = 10;
    EXPECT_GE(std::set(met.begin(), met.end()).size(), always_free_to_choose + matches_without_repeat)
        << "there is still enough variety";
  }
}

TEST(Bots, HaveValidAndUniqueTeams) {
  std::set<int> accounts;
  std::set<std::string> names;
  for (auto& team : bot_teams()) {
    SCOPED_TRACE(team.name);
    EXPECT_EQ(line_up_problem(LineUp::of(team.side), [](int) { return true; }), std::nullopt);
    EXPECT_EQ(team.look.size(), 5u);
    // Accounts below zero keep the bots apart from the positive numbers of players.
    EXPECT_LT(team.account(), 0);
    // Positions 10 to 19 count as outside the circle: 14 / 10 is 1, while 22 / 10 is 2. There must
    // be exactly three.
    EXPECT_EQ(std::ranges::count_if(team.side.field, [](auto& man) { return std::stoi(*man.p) / 10 == 1; }), 3)
        << "as many fielders outside the circle as players may place there";
    for (int character : first_side().tmChar)
      EXPECT_FALSE(std::ranges::count(team.side.tmChar, character)) << "the player has " << character << ", too";
    for (int character : team.side.tmChar)
      if (team.trophies < 900) EXPECT_LT(rarity_of(character), 3) << "a legend in a small arena: " << character;
    accounts.insert(team.account());
    names.insert(team.name);
  }
  EXPECT_GE(accounts.size(), 60u);
  // The sets drop duplicates, so equal sizes prove that no two teams share an account or a name.
  EXPECT_EQ(accounts.size(), bot_teams().size());
  EXPECT_EQ(names.size(), bot_teams().size());
}

TEST(LineUps, AreValidated) {
  LineUp valid{{36, 38, 33, 26, 77, 62, 53, 71}, 77, {}};
  // The map sorts by character, so field[0] is character 26. The faults below that change field[0]
  // replace parts of that fielder.
  for (auto [character, position] : std::map<int, int>{{36, 2}, {38, 6}, {33, 11}, {26, 14}, {62, 18}, {53, 22}})
    valid.field.push_back({std::to_string(character), std::to_string(position), "0.5"});
  // Says yes to 200 as well, so the refusal of character 200 below must come from the validation
  // itself.
  const auto owned = [](int character) { return character != 79; };
  EXPECT_EQ(line_up_problem(valid, owned), std::nullopt);
  const std::vector<std::pair<const char*, std::function<void(LineUp&)>>> faults{
      {"a side has eight different characters", [](auto& side) { side.characters[0] = 38; }},
      {"a side has eight different characters", [](auto& side) { side.characters.pop_back(); }},
      {"character 200 isn't the player's", [](auto& side) { side.characters[0] = 200; }},
      {"character 79 isn't the player's", [](auto& side) { side.characters[1] = 79; }},
      {"the keeper isn't in the side", [](auto& side) { side.keeper = 5; }},
      {"a side has six fielders", [](auto& side) { side.field.pop_back(); }},
      {"fielder 1 isn't in the side", [](auto& side) { side.field[0].character = "1"; }},
      {"nobody can stand on position 5", [](auto& side) { side.field[0].position = "5"; }},
      {"nobody can stand on position 2x", [](auto& side) { side.field[0].position = "2x"; }},
      {"the distance nan is no part of the field", [](auto& side) { side.field[0].distance = "nan"; }},
      {"the distance 1.5 is no part of the field", [](auto& side) { side.field[0].distance = "1.5"; }},
  };
  for (auto& [reason, change] : faults) {
    // The change is made to a copy, so a side has one fault at a time and the reason belongs to
    // it.
    auto side = valid;
    change(side);
    EXPECT_EQ(line_up_problem(side, owned), reason);
  }
}

}  // namespace
