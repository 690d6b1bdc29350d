// Automatic players play whole matches over real links. Each process uses an address of its own.
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/runtime/random.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"
#include "records/gateway.hpp"
#include "server/hub/link.hpp"
#include "server/matchmaking/link.hpp"
#include "server/orders.hpp"
#include "server/second_player/second_player.hpp"
#include "server/server.hpp"
#include "tests/own_address.hpp"
#include "tests/words_arrive.hpp"

using namespace rt;
using namespace server;
using testing::IsEmpty;

namespace {

struct WholeMatches : testing::Test {
  const std::string address = own_address();
  const std::filesystem::path accounts = player_folder() + "/whole matches";
  World world;
  std::unique_ptr<Server> server;
  std::vector<std::unique_ptr<SecondPlayer>> players;
  std::string story;  // shown when a test fails

  WholeMatches() {
    seed_random(3);
    std::filesystem::remove(accounts);
    server = std::make_unique<Server>(address, accounts.string());
  }
  ~WholeMatches() override {
    players.clear(), server.reset();
    std::filesystem::remove(accounts);
  }

  SecondPlayer& player(SecondPlayer::Plan plan) {
    plan.host = address, plan.device = "device " + std::to_string(players.size());
    plan.pace = 0.3;
    return *players.emplace_back(std::make_unique<SecondPlayer>(plan, [this, who = plan.device](auto& line) {
      story += std::to_string(int(server->seconds())) + " " + who + " " + line + "\n";
    }));
  }
  void order(const std::string& line) { obey(*server, line); }
  template <class Condition>
  void until(Condition holds) {
    const auto given_up = std::chrono::steady_clock::now() + 120s;
    while (!holds()) {
      ASSERT_LT(std::chrono::steady_clock::now(), given_up) << obey(*server, "state");
      let_words_arrive();
      world.step(60ms);
      server->step();
      for (auto& player : players) player->step(server->seconds());
    }
  }
  void play() {
    until([&] { return std::ranges::all_of(players, [](auto& player) { return player->done(); }); });
    until([&] {
      return std::ranges::all_of(server->find<HubLink>().hub.rooms(), [](auto& room) { return bool(room->result()); });
    });
  }
};

TEST_F(WholeMatches, EndOnceForBothDespiteLostMessages) {
  order("storm 11");
  last_warnings();
  for (int i = 0; i < 8; ++i) player({});
  play();
  std::map<std::string, int> winners;  // of each match
  for (auto& player : players) {
    ASSERT_EQ(player->results().size(), 1u) << story;
    winners[player->results()[0].match] += player->results()[0].won;
  }
  for (auto& [match, count] : winners) EXPECT_LE(count, 1) << story;
  EXPECT_EQ(last_warnings(), "");
  EXPECT_THAT(world.errors, IsEmpty());
}

TEST_F(WholeMatches, ContinueOnlyAfterAReturnInTime) {
  SecondPlayer::Plan leaver;
  leaver.leaves_at = 3, leaver.returns_after = 30;
  auto& stays = player({});
  auto& returns = player(leaver);
  play();
  EXPECT_TRUE(stays.results().at(0).played_out && returns.results().at(0).played_out);

  players.clear();
  leaver.returns_after = 50;
  auto& waits = player({});
  auto& late = player(leaver);
  play();
  EXPECT_TRUE(waits.results().at(0).won);
  EXPECT_FALSE(late.results().at(0).won) << "the result arrives after the return";
  EXPECT_FALSE(late.results().at(0).played_out);
}

// Account numbers aren't secret: the opponent's game knows them.
TEST_F(WholeMatches, CannotBeEndedByAnImpostor) {
  order("opponent person");
  player({}), player({});
  const auto& rooms = server->find<HubLink>().hub.rooms();
  until([&] { return !rooms.empty() && rooms[0]->score().now().balls > 1; });
  auto gateway = net::websocket(address, ports({"GatewayServer"}).front(), "/", 5s);
  int answers = 0;
  gateway.on->data = [&](const net::Bytes&) { ++answers; };
  for (auto& seat : rooms[0]->seats())
    gateway.send(*records::write_proto(records::GatewayRequest{int(records::ServiceEventID::AUTH),
                                                               int(records::ApiEventID::PLAYER_INFORMATION),
                                                               seat.account,
                                                               0,
                                                               "1",
                                                               6,
                                                               {}}));
  until([&] { return answers == 2; });
  for (auto& seat : rooms[0]->seats()) EXPECT_EQ(seat.remaining, records::seconds_away);
  for (auto& seat : rooms[0]->seats()) EXPECT_TRUE(seat.joined);
}

TEST_F(WholeMatches, ASilentPlayerLosesBowlingOrBatting) {
  order("opponent person");
  for (const int ball : {2, 20}) {  // of the first innings, of the second
    SecondPlayer::Plan plan;
    plan.outcomes = {0};
    auto& plays = player(plan);
    until([&] { return plays.account() != 0; });
    order("master " + std::to_string(plays.account()));
    plan.silent_from = ball;
    player(plan);
    until([&] { return plays.done(); });
    EXPECT_TRUE(plays.results().at(0).won) << story;
    players.clear();
  }
}

TEST_F(WholeMatches, IncludeRematchesAndBots) {
  SecondPlayer::Plan asks, accepts;
  asks.rematch = Manner::Rematch::asks, accepts.rematch = Manner::Rematch::accepts;
  auto &one = player(asks), &other = player(accepts);
  play();
  EXPECT_EQ(one.results().size(), 2u);
  EXPECT_EQ(other.results().size(), 2u);

  players.clear();
  order("bot 0");
  auto& alone = player({});
  play();
  EXPECT_TRUE(alone.results().at(0).played_out);

  const int account = alone.account();
  const auto met = [&] { return server->find<MatchmakingLink>().matchmaking.player(account)->past.met; };
  const auto before = met();
  EXPECT_EQ(before.size(), 1u);
  players.clear(), server.reset();
  server = std::make_unique<Server>(address, accounts.string());
  EXPECT_EQ(met(), before) << "a restarted server doesn't repeat the bot's team";
}

TEST_F(WholeMatches, FriendsMeetByInvitation) {
  SecondPlayer::Plan waits, asks;
  waits.invited = Invited::accepts;
  auto& friend_ = player(waits);
  until([&] { return story.find("waits for a friend") != story.npos; });
  auto& stranger = player({});
  order("opponent person");
  asks.invites = friend_.account();
  auto& host = player(asks);
  until([&] { return host.account() != 0; });
  order("account " + std::to_string(host.account()) + " friends=" + std::to_string(friend_.account()));
  until([&] { return host.done() && friend_.done(); });
  EXPECT_EQ(host.results().at(0).match, friend_.results().at(0).match) << story;
  EXPECT_FALSE(stranger.done());
}

}  // namespace
