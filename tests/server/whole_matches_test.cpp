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
#include "tests/wait_for_threads.hpp"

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
  std::string event_log;  // shown when a test fails

  WholeMatches() {
    seed_random(3);
    std::filesystem::remove(accounts);
    server = std::make_unique<Server>(address, accounts.string());
  }
  ~WholeMatches() override {
    players.clear();
    server.reset();
    std::filesystem::remove(accounts);
  }

  SecondPlayer& player(SecondPlayer::Plan plan) {
    plan.host = address;
    plan.device = "device " + std::to_string(players.size());
    plan.slowness = 0.3;
    return *players.emplace_back(std::make_unique<SecondPlayer>(plan, [this, device = plan.device](auto& line) {
      event_log += std::to_string(int(server->seconds())) + " " + device + " " + line + "\n";
    }));
  }
  void send_order(const std::string& line) { run_order(*server, line); }
  template <class Condition>
  void until(Condition condition) {
    const auto deadline = std::chrono::steady_clock::now() + 120s;
    while (!condition()) {
      ASSERT_LT(std::chrono::steady_clock::now(), deadline) << run_order(*server, "state");
      wait_for_other_threads();
      world.step(60ms);
      server->step();
      for (auto& player : players) player->step(server->seconds());
    }
  }
  void play_all_matches() {
    until([&] { return std::ranges::all_of(players, [](auto& player) { return player->done(); }); });
    until([&] {
      return std::ranges::all_of(server->find<HubLink>().hub.rooms(), [](auto& room) { return bool(room->result()); });
    });
  }
};

TEST_F(WholeMatches, EndOnceForBothDespiteLostMessages) {
  send_order("storm 11");
  last_warnings();
  for (int i = 0; i < 8; ++i) player({});
  play_all_matches();
  std::map<std::string, int> winners;  // of each match
  for (auto& player : players) {
    ASSERT_EQ(player->results().size(), 1u) << event_log;
    winners[player->results()[0].match] += player->results()[0].won;
  }
  for (auto& [match, count] : winners) EXPECT_LE(count, 1) << event_log;
  EXPECT_EQ(last_warnings(), "");
  EXPECT_THAT(world.errors, IsEmpty());
}

TEST_F(WholeMatches, AreShownInTheServersState) {
  send_order("opponent person");
  const auto state = [&] { return run_order(*server, "state"); };
  player({});
  until([&] { return state().find("search 1: 1 s\n") != std::string::npos; });
  player({});
  const auto& rooms = server->find<HubLink>().hub.rooms();
  until([&] { return !rooms.empty() && rooms[0]->score().current_innings().overs == 1; });
  EXPECT_THAT(state(), testing::ContainsRegex("room [12] [12]: innings 1, over 1.[0-5], [0-9]+/[0-9]\n"));
  EXPECT_THAT(state(), testing::Not(testing::HasSubstr("search")));
  play_all_matches();
  EXPECT_THAT(state(), testing::ContainsRegex("room [^\n]*innings 2, [^\n]*, decided\n"));
}

TEST_F(WholeMatches, ContinueOnlyAfterAReturnInTime) {
  std::string ends;
  server->switches.watch([&](auto&, auto& line) {
    if (const auto end = line.find(" = "); end != line.npos) ends += line.substr(end);
    return true;
  });
  SecondPlayer::Plan leaving_plan;
  leaving_plan.leaves_at = 3;
  leaving_plan.returns_after = 30;
  auto& opponent = player({});
  auto& returning_player = player(leaving_plan);
  play_all_matches();
  EXPECT_TRUE(opponent.results().at(0).is_played_out && returning_player.results().at(0).is_played_out);

  players.clear();
  leaving_plan.returns_after = 50;
  auto& waiting_player = player({});
  auto& late_player = player(leaving_plan);
  play_all_matches();
  EXPECT_TRUE(waiting_player.results().at(0).won);
  EXPECT_FALSE(late_player.results().at(0).won) << "the result arrives after the return";
  EXPECT_FALSE(late_player.results().at(0).is_played_out);
  EXPECT_THAT(ends, testing::MatchesRegex(" = played rid=. = away rid=" + std::to_string(late_player.account())));
}

// Account numbers aren't secret: the opponent's game knows them.
TEST_F(WholeMatches, CannotBeEndedByAnImpostor) {
  send_order("opponent person");
  player({});
  player({});
  const auto& rooms = server->find<HubLink>().hub.rooms();
  until([&] { return !rooms.empty() && rooms[0]->score().current_innings().balls > 1; });
  auto gateway = net::websocket(address, port_of("GatewayServer"), 5s);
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
  for (auto& seat : rooms[0]->seats()) EXPECT_EQ(seat.seconds_left_away, records::max_seconds_away);
  for (auto& seat : rooms[0]->seats()) EXPECT_TRUE(seat.is_here());
}

TEST_F(WholeMatches, ASilentPlayerLosesBowlingOrBatting) {
  send_order("opponent person");
  for (const int ball : {2, 20}) {  // of the first innings, of the second
    SecondPlayer::Plan plan;
    plan.outcomes = {0};
    auto& active_player = player(plan);
    until([&] { return active_player.account() != 0; });
    send_order("master " + std::to_string(active_player.account()));
    plan.silent_from = ball;
    player(plan);
    until([&] { return active_player.done(); });
    EXPECT_TRUE(active_player.results().at(0).won) << event_log;
    players.clear();
  }
}

TEST_F(WholeMatches, IncludeRematchesAndBots) {
  SecondPlayer::Plan asking_plan, accepting_plan;
  asking_plan.rematch = Behaviour::Rematch::asks;
  accepting_plan.rematch = Behaviour::Rematch::accepts;
  auto &one = player(asking_plan), &other = player(accepting_plan);
  play_all_matches();
  EXPECT_EQ(one.results().size(), 2u);
  EXPECT_EQ(other.results().size(), 2u);

  players.clear();
  send_order("bot 0");
  auto& bot_opponent = player({});
  play_all_matches();
  EXPECT_TRUE(bot_opponent.results().at(0).is_played_out);

  const int account = bot_opponent.account();
  const auto met_bots = [&] {
    return server->find<MatchmakingLink>().matchmaking.find_player(account)->history.met_bots;
  };
  const auto before = met_bots();
  EXPECT_EQ(before.size(), 1u);
  players.clear();
  server.reset();
  server = std::make_unique<Server>(address, accounts.string());
  EXPECT_EQ(met_bots(), before) << "a restarted server doesn't repeat the bot's team";
}

TEST_F(WholeMatches, ARefusedRematchEndsTheWait) {
  SecondPlayer::Plan asking_plan, refusing_plan;
  asking_plan.rematch = Behaviour::Rematch::asks;
  refusing_plan.rematch = Behaviour::Rematch::refuses;
  send_order("opponent person");
  const auto& asking_player = player(asking_plan);
  player(refusing_plan);
  until([&] { return event_log.find("device 0 has ") != event_log.npos; });
  const double match_end = server->seconds();
  until([&] { return asking_player.done(); });
  EXPECT_LT(server->seconds() - match_end, 10) << event_log;
}

TEST_F(WholeMatches, FriendsMeetByInvitation) {
  SecondPlayer::Plan invited_plan, inviting_plan;
  invited_plan.invitation_reply = InvitationReply::accepts;
  auto& invited_player = player(invited_plan);
  until([&] { return event_log.find("waits for a friend") != event_log.npos; });
  auto& stranger = player({});
  send_order("opponent person");
  inviting_plan.invited_friend = invited_player.account();
  auto& host = player(inviting_plan);
  until([&] { return host.account() != 0; });
  send_order("account " + std::to_string(host.account()) + " friends=" + std::to_string(invited_player.account()));
  until([&] { return host.done() && invited_player.done(); });
  EXPECT_EQ(host.results().at(0).match, invited_player.results().at(0).match) << event_log;
  EXPECT_FALSE(stranger.done());
}

}  // namespace
