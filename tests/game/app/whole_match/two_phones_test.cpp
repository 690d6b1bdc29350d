// A match between two phones: what arrives at the other one, and what this one shows.
#include <map>
#include <set>

#include "engine/storage/json.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/screens/innings_start_c.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "server/orders.hpp"
#include "tests/game/app/whole_match/whole_match.hpp"

namespace game {

struct BoardReader : InningsGameState {  // compares the board with the match as each ball leaves the hand
  Ref<Scorer> scorer;
  std::set<int> left_arm_bowlers;

  void OnShotBeingSelected() override {
    if (the_match().practice()) return;
    EXPECT_FALSE(PalvenorNetworkManager::instance->IsApiServerConnected()) << "a match needs no master server";
    const auto& innings = scorer->match.back();
    const auto& board = *find_any<InningsManager_C>();
    EXPECT_EQ(board.battingTeamName->text, escape_tags(innings.player_bats ? "PL2" : "PL1"));
    EXPECT_EQ(board.bowlingTeamName->text, escape_tags(innings.player_bats ? "PL1" : "PL2"));
    EXPECT_EQ(board.battingTeamScore->text, std::to_string(innings.runs()) + "-" + std::to_string(innings.wickets()));
    the_match().striker_form = 0;  // a wrong shot may cost the wicket
    if (find_any<BowlerController2>()->bowlerParent->local.scale.x < 0)
      left_arm_bowlers.insert(Teams::instance->pBowlerIndex());
  }
};

TEST_F(WholeOnlineMatch, ArrivesAtTheOtherPhoneAsItIsShownHere) {
  server::SecondPlayer::Plan plan;
  plan.host = server->address;
  plan.outcomes = {1, wicket, 0};  // too few to win early
  opponent.emplace(plan, [](auto&) {});
  ASSERT_TRUE(until([&] { return opponent->account() == 1; }));
  server::run_order(*server, "opponent person");
  constexpr const char* player_bats_first = "master 2";  // the second account
  server::run_order(*server, player_bats_first);
  std::map<std::string, std::size_t> arrived;
  std::vector<int> outcomes;
  std::string joined;
  // A line: 12:00:46.417 hub > OnSendShotSelected rid=1 104 bytes {"msg":["0","6.5",...]}
  server->switches.watch([&](auto&, auto& line) {
    const auto words = split(line, ' ');
    if (line.find("UserRId") != line.npos) joined = line;
    if (words.at(2) != ">" || words.at(4) != "rid=1") return true;
    ++arrived[std::string(words[3])];
    if (words[3] == "OnSendMessageDeliveryOutCome")
      outcomes.push_back(std::stoi(Json::read(words.back())["msg"].list().at(0).text()));
    return true;
  });
  const auto board = scorer->node().add<BoardReader>();
  board->scorer = scorer;
  run_step("match online");
  ASSERT_TRUE(until([&] { return scorer->is_over; }));

  ASSERT_EQ(scorer->match.size(), 2u);
  EXPECT_THAT(joined, testing::HasSubstr(R"("UserRId":"2","OpponentRId":"1")"));
  const Scorer::Innings &batted = scorer->match[0], &bowled = scorer->match[1];
  ASSERT_TRUE(batted.player_bats && !bowled.player_bats);
  EXPECT_EQ(outcomes, batted.results);
  EXPECT_EQ(arrived["OnSendShotSelected"], batted.results.size());
  EXPECT_EQ(arrived["OnSendDeliverySelected"], bowled.results.size());
  ASSERT_EQ(bowled.results.size(), 18u);
  for (std::size_t ball = 0; ball < bowled.results.size(); ++ball)
    EXPECT_EQ(bowled.results[ball], plan.outcomes[ball % plan.outcomes.size()]) << "ball " << ball;
  EXPECT_EQ(InningsStart_C::instance->targetText->text, "Defend " + std::to_string(batted.runs() + 1) + " Runs");
  EXPECT_EQ(board->left_arm_bowlers, (std::set{1, 63}));
}

}  // namespace game
