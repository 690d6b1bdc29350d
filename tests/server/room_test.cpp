// The game server's side of a match: what it sends to both phones, and how it judges their messages.
#include "server/hub/room.hpp"

#include <gmock/gmock.h>

using namespace server;
using records::GameEvents;
using records::RequestReadyDelivery;
using records::ResponseBothReadyDelivery;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

struct Match : testing::Test {
  struct Heard {
    std::string player;
    Room::Message message;
  };
  std::vector<Heard> heard;
  std::unique_ptr<Room> room;
  double now = 0;
  int cycle = 0;

  void begin(Room::Player master, Room::Player other, int overs = 3) {
    room = std::make_unique<Room>(master, other, overs, now, [this](auto&, const std::string& player, auto& message) {
      heard.push_back({player, message});
    });
    for (auto& player : {master, other})
      if (!player.bot) room->first_join(player.id);
    heard.clear();
  }
  void SetUp() override { begin({"master", 1}, {"other", 2}); }
  void start_server_again() {
    const auto ended = rt::read_json<Room::Ended>(rt::write_json(room->ended()));
    room = std::make_unique<Room>(ended, now = 0, [this](auto&, const std::string& player, auto& message) {
      heard.push_back({player, message});
    });
  }

  void pass(double seconds) {
    for (const double end = now + seconds; now < end;) room->at(now = std::min(end, now + 0.25));
  }
  RequestReadyDelivery record(const std::string& player) const {
    const bool master = player == "master", bats = master == (room->score().batting() == 0);
    RequestReadyDelivery ready;
    ready.IsPlayerIsBatting = bats ? "1" : "0";
    ready.CurrentBallkey = std::to_string(cycle);
    ready.BatsManIndex = master ? 10 : 20, ready.NonStrikerIndex = master ? 11 : 21,
    ready.BowlerIndex = master ? 17 : 27;
    return ready;
  }
  void both_ready() {
    for (auto& seat : room->seats())
      if (!seat.bot) room->ready(seat.id, record(seat.id));
    ++cycle;
  }
  std::string batter() const { return room->score().batting() == 0 ? "master" : "other"; }
  std::string bowler() const { return room->score().batting() == 0 ? "other" : "master"; }
  void hit(int outcome, const std::string& message = "") {
    room->delivery(bowler(), "");
    room->outcome(batter(), outcome, message);
  }
  void play(std::vector<int> outcomes) {
    for (int outcome : outcomes) both_ready(), hit(outcome);
  }
  void end_match() {
    play(std::vector(18, 1));
    play(std::vector(18, 0));
    heard.clear();
  }
  std::vector<int> codes(const std::string& player) const {
    std::vector<int> list;
    for (auto& each : heard)
      if (each.player == player) list.push_back(each.message.code);
    return list;
  }
  template <class T>
  const T* last(const std::string& player, int code) const {
    for (auto each = heard.rbegin(); each != heard.rend(); ++each)
      if (each->player == player && each->message.code == code) return std::get_if<T>(&each->message.content);
    return nullptr;
  }
  ResponseBothReadyDelivery next_ball(const std::string& player = "master") {
    heard.clear();
    both_ready();
    auto* ball = last<ResponseBothReadyDelivery>(player, GameEvents::BOTH_READY_DELIVERY);
    EXPECT_TRUE(ball) << player << " got no ball";
    return ball ? *ball : ResponseBothReadyDelivery();
  }
  // The winner named in this player's last special result, or "" if there is none.
  std::string verdict(const std::string& player) const {
    auto* result = last<Room::Texts>(player, GameEvents::MATCH_COMPLETE_SPECIAL);
    if (!result) return "";
    return result->at(0) == records::nobody_won ? "nobody" : result->at(0) == "0" ? "master" : "other";
  }
};

#define EXPECT_SCORE(ball, over, balls, score, wickets, target)                                                      \
  EXPECT_EQ(std::vector({ball.Over, ball.CurrentBallsCompleted, ball.CurrentScore, ball.Wickets, ball.TargetScore}), \
            std::vector({over, balls, score, wickets, target}))

TEST_F(Match, BothPlayersGetTheSameScoreBeforeEachBall) {
  play({4, 1, 10, 6, 0});
  auto ball = next_ball();
  EXPECT_SCORE(ball, 0, 5, 11, 1, -1);
  EXPECT_THAT(ball.deliveryOutcomeListOfAOver, ElementsAre(4, 1, 10, 6, 0));
  EXPECT_EQ(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)->CurrentScore, 11);

  hit(2);
  ball = next_ball();
  EXPECT_SCORE(ball, 1, 0, 13, 1, -1);
  EXPECT_THAT(ball.deliveryOutcomeListOfAOver, IsEmpty());
}

TEST_F(Match, EachSideNamesItsOwnCharacters) {
  auto ball = next_ball();
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex, ball.BowlerIndex}), ElementsAre(10, 11, 27));
  hit(0);
  play(std::vector(17, 1));
  ball = next_ball();
  EXPECT_SCORE(ball, 0, 0, 0, 0, 18);
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex, ball.BowlerIndex}), ElementsAre(20, 21, 17));
}

TEST_F(Match, AcceptsOneOutcomePerBallFromTheBatter) {
  both_ready();
  heard.clear();
  room->delivery("master", "ball");
  room->shot("other", "shot");     // this would move the opponent's batter
  room->outcome("master", 6, "");  // nobody has bowled
  EXPECT_THAT(heard, IsEmpty());
  room->delivery("other", "ball");
  room->outcome("other", 6, "");
  room->outcome("master", 7, "");
  room->outcome("master", 4, "four");
  room->outcome("master", 6, "");
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::DELIVERY_OUTCOME));
  EXPECT_EQ(*last<Room::Bytes>("other", GameEvents::DELIVERY_OUTCOME), "four");
  EXPECT_SCORE(next_ball(), 0, 1, 4, 0, -1);
}

TEST_F(Match, ResendsWhatAPlayerMissedOfABall) {
  play({1});
  auto anew = record("master");
  next_ball();
  heard.clear();
  room->game_state("master", anew);
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::SELF_GAME_STATE, GameEvents::BOTH_READY_DELIVERY));
  EXPECT_THAT(codes("other"), IsEmpty()) << "the other is already playing the ball";

  room->leave("master");
  room->delivery("other", "ball");
  heard.clear();
  room->join("master");
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::DELIVERY_SELECTED));

  room->leave("master");
  room->first_join("master");
  heard.clear();
  anew.CurrentBallkey = "-1";  // the game was restarted
  room->ready("master", anew);
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY,
                                           GameEvents::DELIVERY_SELECTED));

  room->leave("other");
  room->shot("master", "shot");
  room->outcome("master", 4, "four");
  heard.clear();
  room->join("other");
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::SHOT_SELECTED, GameEvents::DELIVERY_OUTCOME));
  EXPECT_SCORE(next_ball(), 0, 2, 5, 0, -1);
}

TEST_F(Match, AReturningPlayerGetsTheLastBall) {
  play(std::vector(18, 0));
  both_ready();
  room->delivery("master", "ball");
  room->leave("master");
  room->shot("other", "shot");
  room->outcome("other", 4, "four");
  heard.clear();
  room->join("master");
  EXPECT_THAT(codes("master"),
              ElementsAre(GameEvents::SHOT_SELECTED, GameEvents::DELIVERY_OUTCOME, GameEvents::MATCH_COMPLETE));
}

TEST_F(Match, IgnoresAStaleOutcome) {
  const auto told = [](const char* key) {
    return *records::write_proto(records::MessageListOfString{{"6", "7", key}});
  };
  both_ready();
  hit(6, told("1"));
  both_ready();
  hit(6, told("1"));  // the batter missed the start of the ball
  EXPECT_SCORE(next_ball(), 0, 1, 6, 0, -1);
}

TEST_F(Match, RestartsAStuckBall) {
  play({1});
  next_ball();
  room->delivery("other", "ball");
  heard.clear();
  room->game_state("other", {});
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::SELF_GAME_STATE)) << "the batter may still play it";
  room->game_state("master", {});
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY)), 0, 1, 1, 0, -1);
  EXPECT_EQ(last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY)->BatsManIndex, 10);
}

TEST_F(Match, ABowlerCannotStallTheMatch) {
  const auto missed = record("master");
  both_ready();
  room->leave("master");
  pass(15);
  room->join("master");
  heard.clear();
  room->game_state("master", missed);
  EXPECT_THAT(codes("master"), Contains(int(GameEvents::BOTH_READY_DELIVERY)))
      << "nobody bowls while the batter is away";
  pass(14);
  heard.clear();
  room->game_state("master", missed);
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::SELF_GAME_STATE))
      << "another start would only reset the batter's wait";
  room->delivery("other", "ball");
  room->game_state("master", missed);
  EXPECT_EQ(codes("master").back(), GameEvents::DELIVERY_SELECTED) << "the bowler has bowled after all";
}

TEST_F(Match, StopsRestartingABallForAnIdlePlayer) {
  for (const bool bowls : {true, false}) {
    SetUp();
    const std::string lazy = bowls ? "other" : "master", waits = bowls ? "master" : "other";
    const auto his = record(lazy), others = record(waits);
    both_ready();
    for (double last_begun = now; now < last_begun + 60 && verdict(waits).empty(); pass(8)) {
      ASSERT_LT(now, 600) << "the idle player reports ready whenever the other asks";
      if (!bowls) room->delivery("other", "ball");
      heard.clear();
      room->game_state(waits, others);
      room->game_state(lazy, his);
      if (last<ResponseBothReadyDelivery>(waits, GameEvents::BOTH_READY_DELIVERY)) last_begun = now;
    }
    room->who_has_won(waits);
    EXPECT_EQ(verdict(waits), waits);
  }
}

TEST_F(Match, ResendsAMissedOutcome) {
  const auto last = record("other");
  both_ready();
  hit(4, "four");
  heard.clear();
  room->game_state("other", last);
  ASSERT_TRUE(this->last<Room::Bytes>("other", GameEvents::DELIVERY_OUTCOME));
  EXPECT_EQ(*this->last<Room::Bytes>("other", GameEvents::DELIVERY_OUTCOME), "four");
  heard.clear();
  room->game_state("other", record("other"));
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::SELF_GAME_STATE)) << "already known";
}

TEST_F(Match, ADuplicateReadyDoesNotStartTheNextBall) {
  const auto record = this->record("other");
  both_ready();
  room->delivery("other", "ball");
  for (int times = 0; times < 3; ++times) room->ready("other", record);
  room->outcome("master", 1, "");
  heard.clear();
  room->ready("master", this->record("master"));
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY)) << "the other still plays the last ball";
}

TEST_F(Match, ForwardsAnInningsLastBallFromTheBattersRecord) {
  play(std::vector(17, 1));
  both_ready();
  room->delivery("other", "ball");
  const auto missed = record("other");
  auto next = record("master");
  next.IsPlayerIsBatting = "0", next.DeliveryResult = 4, next.CurrentBallkey = "next";
  room->ready("master", next);
  heard.clear();
  room->game_state("other", missed);
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::SELF_GAME_STATE, GameEvents::DELIVERY_OUTCOME));
  EXPECT_EQ(room->score().batting(), 1);
  auto bats = record("other");
  bats.CurrentBallkey = "next";
  room->ready("other", bats);
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)), 0, 0, 0, 0, 22);
}

TEST_F(Match, InningsEndByOversWicketsOrTarget) {
  struct Case {
    const char* name;
    std::vector<int> first, second;
    std::vector<std::string> result;  // 0: the master won
  };
  const std::vector<int> dots(18, 0), sevens(7, 10);
  const auto with = [&](std::vector<int> start) { return start.resize(18), start; };
  for (auto& [name, first, second, result] : std::vector<Case>{
           {"defended", with({6}), with({4, 1}), {"0", "0"}},
           {"chased in the first over", with({6}), {6, 1}, {"1", "0"}},
           {"all out", with({1}), sevens, {"0", "0"}},
           {"all out first", sevens, {1}, {"1", "0"}},
           {"level: more sixes", with({4, 2}), with({6}), {"1", "1"}},
           {"level: more boundaries", with({1, 1, 1, 1}), with({4}), {"1", "1"}},
           {"level: more wickets taken", with({1, 10}), with({1}), {"1", "1"}},
           {"level in everything", dots, dots, {"0", "1"}},
       }) {
    SCOPED_TRACE(name);
    SetUp();
    play(first);
    ASSERT_EQ(room->score().batting(), 1);
    play(second);
    for (auto& player : {"master", "other"}) {
      auto* told = last<Room::Texts>(player, GameEvents::MATCH_COMPLETE);
      ASSERT_TRUE(told);
      EXPECT_EQ(*told, result);
    }
  }
}

struct Reviews : Match {
  RequestReadyDelivery saved;
  ResponseBothReadyDelivery after(const std::vector<int>& balls, bool by_batter = true) {
    play(balls);
    const std::string bats = batter(), bowls = bats == "master" ? "other" : "master", &takes = by_batter ? bats : bowls;
    saved = record(takes);
    saved.IsReviewUsed = true;
    room->ready(by_batter ? bowls : bats, record(by_batter ? bowls : bats));
    room->ready(takes, saved);
    return *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
  }
};

TEST_F(Reviews, ReverseAWicketInBothInnings) {
  for (const int target : {-1, 19}) {
    SCOPED_TRACE(target);
    if (target > 0) begin({"master", 1}, {"other", 2}), play(std::vector(18, 1));
    const std::string bats = batter(), bowls = bats == "master" ? "other" : "master";
    const auto ball = after({4, 10});
    EXPECT_SCORE(ball, 0, 2, 4, 0, target);
    EXPECT_THAT(ball.deliveryOutcomeListOfAOver, ElementsAre(4, 0));
    EXPECT_EQ(ball.Played.back().DeliveryResult, 0) << "the bowler loses the wicket, too";
    EXPECT_TRUE(ball.IsReviewUsed);
    // The ball is stuck, so the same record arrives again. It must not reverse a second wicket.
    room->game_state(bowls, {});
    room->game_state(bats, saved);
    EXPECT_FALSE(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)->IsReviewUsed);
  }
}

TEST_F(Reviews, ReverseTheLastWicketOfAnOver) {
  const auto ball = after({0, 0, 0, 0, 0, 10});
  EXPECT_SCORE(ball, 1, 0, 0, 0, -1);
  EXPECT_TRUE(ball.IsReviewUsed);
}

TEST_F(Reviews, AreRefusedToTheBowler) {
  const auto ball = after({4, 10}, false);
  EXPECT_SCORE(ball, 0, 2, 4, 1, -1);
  EXPECT_FALSE(ball.IsReviewUsed);
}

TEST_F(Reviews, ChangeNothingWithoutAWicket) {
  const auto ball = after({10, 4});
  EXPECT_SCORE(ball, 0, 2, 4, 1, -1);
  EXPECT_FALSE(ball.IsReviewUsed);
}

TEST_F(Match, CountsAnInningsLastBallFromTheBattersRecord) {
  play(std::vector(17, 1));
  both_ready();
  auto master = record("master"), other = record("other");
  std::swap(master.IsPlayerIsBatting, other.IsPlayerIsBatting);
  master.CurrentBallkey = other.CurrentBallkey = "later";
  master.DeliveryResult = wicket;
  room->ready("master", master);
  room->ready("other", other);
  const auto& ball = *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
  EXPECT_SCORE(ball, 0, 0, 0, 0, 18);
  EXPECT_EQ(ball.FirstInningsWickets, 1);
}

TEST_F(Match, AReturnInTimeContinuesTheMatch) {
  play({4});
  room->remaining("other", 45);
  room->leave("other");
  EXPECT_EQ(codes("master").back(), GameEvents::LEAVE_GAMES);
  room->ready("master", record("master"));
  pass(30);
  heard.clear();
  EXPECT_TRUE(room->join("other"));
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::JOIN_GAMES));
  room->ready("other", record("other"));
  EXPECT_EQ(codes("master")[1], GameEvents::JOIN_GAMES) << "the master may have missed it";
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)), 0, 1, 4, 0, -1);
}

TEST_F(Match, ABallWaitsForARestartedGame) {
  play({4});
  room->ready("other", record("other"));
  room->leave("other");
  room->first_join("other");
  heard.clear();
  room->ready("master", record("master"));
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY))
      << "a ready from before the restart doesn't count";
}

TEST_F(Match, ARestartedGameLearnsThatTheOpponentLeft) {
  both_ready();
  for (const char* player : {"other", "master"}) room->leave(player);
  room->first_join("other");
  auto ready = record("other");
  ready.CurrentBallkey = "-1";
  heard.clear();
  room->ready("other", ready);
  EXPECT_THAT(codes("other"),
              ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY, GameEvents::LEAVE_GAMES))
      << "it comes last, because the start of a ball closes the notice";
}

TEST_F(Match, ARestartedGameGetsTheCurrentBattersAndBowler) {
  begin({"master", 1, false, {10, 11, 12, 13}}, {"other", 2});
  const auto ball_after = [&](int outcome, const std::string& who, const std::string& friend_) {
    both_ready();
    hit(outcome);
    auto anew = record(who);
    anew.CurrentBallkey = "-1", anew.BowlerIndex = 29;
    room->ready(who, anew);
    room->ready(friend_, record(friend_));
    return *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
  };
  auto ball = ball_after(wicket, "master", "other");
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(12, 11));
  EXPECT_THAT(ball.Batted, ElementsAre(10, 11, 12));
  hit(1);
  ball = ball_after(0, "other", "master");
  EXPECT_EQ(ball.BowlerIndex, 27) << "the bowler finishes the over";
}

TEST_F(Match, ARestartedGameGetsTheScoreBeforeTheResult) {
  end_match();
  for (const bool another_server : {false, true}) {
    SCOPED_TRACE(another_server);
    room->leave("other");
    if (another_server) start_server_again();
    room->first_join("other");
    heard.clear();
    room->leave("master");  // or the game would wait for the master
    auto anew = record("other");
    anew.CurrentBallkey = "-1";
    room->ready("other", anew);
    EXPECT_THAT(codes("other"), ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY,
                                            GameEvents::MATCH_COMPLETE_SPECIAL));
    EXPECT_EQ(verdict("other"), "master");
    const auto& ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
    EXPECT_SCORE(ball, 3, 0, 0, 0, 19);
    EXPECT_EQ(ball.Played.size(), 36) << "the career statistics need every ball";
  }
}

TEST_F(Match, TheResultComesWithTheScoreIfTheLastShotIsMissing) {
  end_match();
  heard.clear();
  room->who_has_won("other");
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::BOTH_READY_DELIVERY, GameEvents::MATCH_COMPLETE_SPECIAL));
}

TEST_F(Match, NobodyBowlsTwoOversAfterARestart) {
  begin({"master", 1, false, {10, 11, 12, 13, 17}, 13}, {"other", 2, false, {20, 21, 22, 23, 27}, 23});
  for (const std::string who : {"other", "master"}) {  // each bowls an innings
    std::vector<int> bowlers;
    for (int over : {0, 1, 2}) {
      auto anew = record(who);
      if (over) anew.CurrentBallkey = "-1";
      room->ready(who, anew);
      room->ready(batter(), record(batter()));
      const auto& ball = *last<ResponseBothReadyDelivery>(who, GameEvents::BOTH_READY_DELIVERY);
      bowlers.push_back(ball.BowlerIndex);
      ++cycle;
      hit(0);
      play(std::vector(5, 0));
    }
    EXPECT_THAT(bowlers, who == "other" ? ElementsAre(27, 22, 21) : ElementsAre(17, 12, 11));
  }
}

// A player who reconnects then can only repeat the record from before the last ball.
TEST_F(Match, AStaleRecordBringsNoOldBattersBack) {
  for (const bool bot : {false, true}) {
    begin({"master", 1, bot, {10, 11, 12, 13, 17}, 13}, {"other", 2, false, {20, 21, 22, 23, 27}, 23});
    RequestReadyDelivery before;
    for (int outcome : {0, 0, 0, 0, 0, records::wicket}) {
      before = record("other");
      if (bot) before.BatsManIndex = 10, before.NonStrikerIndex = 11;  // the phone reports for both sides
      else room->ready("master", record("master"));
      room->ready("other", before);
      pass(5);
      ++cycle;
      room->delivery("other", "");
      room->outcome(bot ? "other" : "master", outcome, "");
    }
    if (!bot) room->game_state("master", std::nullopt);
    room->game_state("other", before);
    pass(5);
    const auto& ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
    EXPECT_THAT(std::vector({ball.Over, ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(1, 11, 12));
    EXPECT_EQ(ball.BowlerIndex, 22);
  }
}

TEST_F(Match, ARestartBetweenInningsKeepsTheTeams) {
  for (const std::string who : {"master", "other"}) {
    begin({"master", 1, false, {10, 11, 12, 13}, 13}, {"other", 2, false, {20, 21, 22, 23}, 23});
    auto anew = record(who);
    anew.CurrentBallkey = "-1", anew.BatsManIndex = 10, anew.NonStrikerIndex = 11, anew.BowlerIndex = 22;
    play(std::vector(18, 0));
    room->ready(who, anew);
    const std::string friend_ = who == "master" ? "other" : "master";
    room->ready(friend_, record(friend_));
    const auto& ball = *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
    EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(20, 21));
    EXPECT_EQ(ball.BowlerIndex, who == "master" ? 12 : 17);
  }
}

TEST_F(Match, ALongAbsenceLosesTheMatch) {
  play({4});
  room->remaining("master", 20);
  room->leave("master");
  pass(19);
  EXPECT_EQ(verdict("other"), "");
  pass(2);
  EXPECT_EQ(verdict("other"), "other");
  EXPECT_EQ(verdict("master"), "");
  EXPECT_TRUE(room->join("master"));
  EXPECT_EQ(verdict("master"), "other");
  // Nothing later changes the result.
  room->leave("other");
  pass(50);
  room->who_has_won("master");
  EXPECT_EQ(verdict("master"), "other");
}

TEST_F(Match, IfBothAreAwayTheOneWhoReturnsInTimeWins) {
  for (const bool comes_back : {true, false}) {
    SetUp();
    play({4});
    room->leave("master");
    pass(5);
    room->leave("other");
    pass(42);
    if (comes_back) room->join("other");
    pass(4);
    room->join("master"), room->join("other");
    for (auto& player : {"master", "other"}) EXPECT_EQ(verdict(player), comes_back ? "other" : "nobody");
  }
}

TEST_F(Match, RunsAfterTheVerdictDoNotCount) {
  play(std::vector(18, 0));
  both_ready();
  room->leave("other");
  pass(46);
  room->join("other");
  hit(4);
  EXPECT_EQ(verdict("other"), "master");
  EXPECT_THAT(codes("master"), Not(Contains(int(GameEvents::MATCH_COMPLETE))));
}

TEST_F(Match, AStallingPlayerLoses) {
  struct Case {
    const char* name;
    std::function<void()> happens;
    std::string asks, wins;
  };
  for (auto& [name, happens, asks, wins] : std::vector<Case>{
           {"the bowler chooses no ball", [] {}, "master", "master"},
           {"the batter plays no shot", [&] { room->delivery("other", ""); }, "other", "other"},
           {"the bowler who owes the ball asks", [] {}, "other", "master"},
           {"only one is ready for the next ball", [&] { hit(1), room->ready("other", record("other")); }, "other",
            "other"},
           {"neither is ready", [&] { hit(1); }, "other", "nobody"},
           {"the other has gone", [&] { room->leave("master"); }, "other", "other"},
       }) {
    SCOPED_TRACE(name);
    SetUp();
    both_ready();
    happens();
    pass(0.25);
    room->who_has_won(asks);
    EXPECT_EQ(verdict(asks), "") << "there is still time";
    EXPECT_EQ(codes(asks).back() == GameEvents::JOIN_GAMES, name != std::string("the other has gone"))
        << "a player who waits in vain learns that the other is back";
    pass(60);
    room->who_has_won(asks);
    EXPECT_EQ(verdict(asks), wins);
  }
}

TEST_F(Match, ThinkingBrieflyIsNotStalling) {
  both_ready();
  pass(58);
  room->delivery("other", "");
  pass(2);
  for (const std::string asks : {"master", "other"}) {
    room->who_has_won(asks);
    EXPECT_EQ(verdict(asks), "") << "the ball came, and the shot is only two seconds late";
    EXPECT_EQ(codes(asks).back(), GameEvents::JOIN_GAMES);
  }
}

TEST_F(Match, AnAbsentPlayerKeepsTheirTimeDuringALateBall) {
  both_ready();
  pass(50);
  room->leave("master");
  pass(20);
  room->who_has_won("other");
  EXPECT_EQ(verdict("other"), "") << "the asking player owes the ball";
  room->join("master");
  room->delivery("other", "");
  pass(12);
  room->leave("master");
  pass(24);
  room->no_way_to("master");
  heard.clear();
  room->who_has_won("other");
  EXPECT_EQ(verdict("other"), "") << "one second of absence is left";
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::JOIN_GAMES, GameEvents::LEAVE_GAMES))
      << "this restarts the countdown";
  pass(1);
  EXPECT_EQ(verdict("other"), "nobody") << "the server's own network is down";
}

TEST_F(Match, ARestartJustInTimeLeavesTimeForTheBall) {
  const auto missed = record("other");
  auto anew = record("master");
  anew.CurrentBallkey = "-1";
  both_ready();
  room->delivery("other", "ball");
  room->leave("master");
  pass(41);
  room->first_join("master");
  room->ready("master", anew);
  pass(8);
  room->game_state("other", missed);
  room->who_has_won("other");
  room->outcome("master", 4, "");
  pass(1);
  room->who_has_won("other");
  for (auto& player : {"master", "other"}) EXPECT_EQ(verdict(player), "") << "neither player is stalling";

  for (int i = 0; i < 5; ++i) room->leave("master"), room->first_join("master");
  EXPECT_EQ(verdict("other"), "") << "the master was back in time";
  room->leave("master");
  room->at(now);
  EXPECT_EQ(verdict("other"), "other") << "short absences can't prolong a match forever";
}

TEST_F(Match, AbsencesReduceTheTimeLeft) {
  play({4, 1});
  for (int i = 0; i < 2; ++i) {
    room->leave("other");
    pass(20);
    room->join("other");
    room->remaining("other", 45);
  }
  EXPECT_EQ(room->seats()[1].remaining, 5);
  for (int i = 0; i < 2; ++i) {
    room->leave("other");
    room->no_way_to("other");
    pass(4);
    room->join("other");
  }
  EXPECT_EQ(room->seats()[1].remaining, 5) << "the server's own network was down";
  room->remaining("other", 3);
  room->leave("other");
  pass(4);
  EXPECT_EQ(verdict("master"), "master");
}

TEST_F(Match, NobodyLosesWithoutABallOrByTheServersFault) {
  const auto nobody = [&](const std::string& player) {
    auto* result = last<Room::Texts>(player, GameEvents::MATCH_COMPLETE_SPECIAL);
    return result && result->at(0) == records::nobody_won;
  };
  room->leave("other");
  pass(46);
  EXPECT_TRUE(nobody("master")) << "no ball was bowled";

  SetUp();
  play({4});
  room->call_off();
  EXPECT_TRUE(nobody("master") && nobody("other"));

  SetUp();
  play({4});
  room->leave("other");
  room->no_way_to("other");
  pass(46);
  EXPECT_TRUE(nobody("master")) << "the server's own network was down";

  for (const double later : {-20, 8, 20}) {  // the server slept, and notices broken links only now
    SCOPED_TRACE(later);
    SetUp();
    play({4});
    if (later < 0) room->leave("other"), pass(-later), room->stood_still();
    else room->stood_still(), pass(later), room->leave("other");
    pass(46);
    EXPECT_EQ(nobody("master"), later < 20) << "much later, the player is to blame";
  }

  SetUp();
  end_match();
  room->call_off();
  EXPECT_THAT(heard, IsEmpty()) << "the match has a winner";
}

TEST_F(Match, ARematchStartsAtZeroWithTheOtherMaster) {
  room->leave("other");
  pass(30);
  room->join("other");
  end_match();
  room->accept_rematch("master");
  EXPECT_THAT(heard, IsEmpty()) << "nobody has asked for a rematch";
  room->ask_rematch("master");
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::REMATCH_CONFORMATION));
  room->accept_rematch("other");
  for (auto& player : {"master", "other"}) EXPECT_EQ(codes(player).back(), GameEvents::CONNECT_REMATCH);
  room->begin_rematch("master");
  EXPECT_EQ(codes("master").back(), GameEvents::CONNECT_REMATCH) << "only once both have begun";
  room->begin_rematch("other");
  EXPECT_THAT(*last<Room::Texts>("other", GameEvents::CONNECTED_REMATCH), ElementsAre("true"));
  EXPECT_THAT(*last<Room::Texts>("master", GameEvents::CONNECTED_REMATCH), ElementsAre("false"));
  heard.clear();
  room->leave("other");
  room->join("other");
  room->begin_rematch("other");
  EXPECT_THAT(*last<Room::Texts>("other", GameEvents::CONNECTED_REMATCH), ElementsAre("true"))
      << "the link broke before this arrived";

  for (auto& player : {"master", "other"}) {
    auto first = record(player);
    first.IsPlayerIsBatting = player == std::string("other") ? "1" : "0";
    room->ready(player, first);
  }
  auto ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
  EXPECT_SCORE(ball, 0, 0, 0, 0, -1);
  EXPECT_EQ(ball.BatsManIndex, 20);
  room->outcome("master", 6, "");
  EXPECT_EQ(room->score().now().runs, 0) << "the master bowls now";
  room->delivery("master", "");
  room->outcome("other", 6, "");
  EXPECT_EQ(room->score().now().runs, 6);

  heard.clear();
  room->refuse_rematch("master");
  room->ask_rematch("master");
  EXPECT_THAT(heard, IsEmpty()) << "late messages don't end the new match";
  room->leave("other");
  pass(30);
  EXPECT_FALSE(room->result()) << "absences in the last match don't count";
}

TEST_F(Match, ARematchIsRefusedIfAPlayerDeclinesOrLeaves) {
  end_match();
  room->ask_rematch("master");
  room->refuse_rematch("other");
  EXPECT_EQ(codes("master").back(), GameEvents::REJECT_REMATCH);
  heard.clear();
  room->leave("other");
  pass(4);
  room->ask_rematch("master");
  pass(1);
  EXPECT_EQ(codes("master").back(), GameEvents::REJECT_REMATCH);
  room->join("other");
  room->ask_rematch("master");
  room->leave("master");
  room->accept_rematch("other");
  pass(4);
  EXPECT_EQ(codes("other").back(), GameEvents::REJECT_REMATCH) << "the master didn't wait for the answer";
  room->join("master");
  room->ask_rematch("master");
  room->leave("other");
  pass(4);
  EXPECT_EQ(codes("master").back(), GameEvents::REJECT_REMATCH) << "the other left without an answer";
  room->join("other");
  room->ask_rematch("master");
  room->accept_rematch("other");
  room->begin_rematch("other");
  pass(11);
  room->begin_rematch("master");
  EXPECT_EQ(codes("master").back(), GameEvents::CONNECT_REMATCH) << "after so long, nobody waits for the master";
}

TEST_F(Match, ABriefDisconnectDoesNotRefuseARematch) {
  end_match();
  room->leave("other");
  room->ask_rematch("master");
  pass(1);
  room->join("other");
  EXPECT_EQ(codes("other").back(), GameEvents::REMATCH_CONFORMATION);
  room->leave("master");
  room->accept_rematch("other");
  pass(1);
  room->join("master");
  EXPECT_EQ(codes("master").back(), GameEvents::CONNECT_REMATCH);
  EXPECT_THAT(heard, Not(Contains(testing::Field(
                         &Heard::message, testing::Field(&Room::Message::code, int(GameEvents::REJECT_REMATCH))))));
}

TEST_F(Match, ABotIsReadySoonAfterThePlayer) {
  begin({"bot", -3, true}, {"other", 2});
  EXPECT_EQ(room->id(), "other");
  auto ready = record("other");
  room->ready("other", ready);
  pass(0.25);
  EXPECT_THAT(codes("other"), ElementsAre(GameEvents::SELF_READY_DELIVERY));
  pass(0.5);
  EXPECT_EQ(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)->BatsManIndex, 20)
      << "all taken from the player's record";
  room->outcome("other", 4, "");
  EXPECT_EQ(room->score().now().runs, 4) << "the player's phone plays the bot, too";
  room->who_has_won("other");
  EXPECT_EQ(*last<Room::Texts>("other", GameEvents::MATCH_COMPLETE_SPECIAL), (Room::Texts{"0", "0"}))
      << "a bot never stalls";

  begin({"master", 1}, {"bot", -3, true});
  room->ready("master", record("master"));
  pass(0.5);
  EXPECT_THAT(codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY,
                                           GameEvents::DELIVERY_SELECTED))
      << "a bowling bot doesn't stall either";
}

TEST_F(Match, LimitsAFloodOfEmojis) {
  for (int i = 0; i < 1000; ++i) room->at(now += 0.001), room->chat("master", "1$2");
  EXPECT_THAT(codes("other").size(), testing::AllOf(testing::Ge(4u), testing::Le(6u)));
}

TEST_F(Match, ClosesWhenNobodyCanReturn) {
  EXPECT_FALSE(room->closed());
  play(std::vector(18, 1));
  play(std::vector(18, 0));
  pass(21);  // both have seen the result
  room->leave("master");
  EXPECT_FALSE(room->closed());
  room->leave("other");
  EXPECT_FALSE(room->closed()) << "the result may have been lost with the links";
  pass(61);
  EXPECT_TRUE(room->closed());

  SetUp();
  room->leave("master");
  pass(66);
  room->leave("other");
  pass(3600);
  EXPECT_FALSE(room->closed()) << "a player whose game was killed gets the result at the next start";
  room->first_join("master");
  room->leave("master");
  pass(1);
  EXPECT_TRUE(room->closed()) << "the player has the result now";

  room = std::make_unique<Room>(Room::Player{"a", 1}, Room::Player{"b", 2}, 3, now, [](auto&...) {});
  pass(46);
  EXPECT_TRUE(room->closed()) << "nobody ever came";

  Room::Player bot{"b", -1};
  bot.bot = true;
  for (const bool came : {false, true}) {  // a thousand such rooms a second would stall the server
    room = std::make_unique<Room>(Room::Player{"a", 1}, bot, 3, now, [](auto&...) {});
    if (came) room->first_join("a"), room->leave("a"), pass(46);
    room->another_begins({"c", 2});
    EXPECT_FALSE(room->closed());
    room->another_begins({"c", 1});
    if (came) pass(61);
    EXPECT_TRUE(room->closed()) << "the player is in another match";
  }
}

}  // namespace
