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

// Drives a room without a network: the room's messages go to received, and the test moves the
// clock. The two phones are played by calling the room's handlers. Calling SetUp again gives a new
// room, but now and cycle run on.
struct Match : testing::Test {
  struct Received {
    std::string player;
    Room::Message message;
  };
  std::vector<Received> received;
  std::unique_ptr<Room> room;
  double now = 0;
  // The number of the ball that the next ready message belongs to. It is sent as the ball key, by
  // which the room tells a new record from a repeated one.
  int cycle = 0;

  // People join, bots don't. The messages caused by joining are cleared, so a test sees only what
  // its own steps bring about.
  void start_match(Room::Player master, Room::Player other, int overs = 3) {
    room = std::make_unique<Room>(master, other, overs, now, [this](auto&, const std::string& player, auto& message) {
      received.push_back({player, message});
    });
    for (auto& player : {master, other})
      if (!player.bot) room->first_join(player.id);
    received.clear();
  }
  void SetUp() override { start_match({"master", 1}, {"other", 2}); }
  // Writes the finished match to JSON and builds a new room from what is read back, so whatever
  // the JSON lacks is lost, as in a real restart. The clock starts again at 0.
  void restart_server() {
    const auto finished_match = rt::read_json<Room::FinishedMatch>(rt::write_json(room->finished_match()));
    room = std::make_unique<Room>(finished_match, now = 0, [this](auto&, const std::string& player, auto& message) {
      received.push_back({player, message});
    });
  }

  void run_for(double seconds) {
    // Moves in steps of at most a quarter of a second, so that the room's deadlines fall due in
    // order: 0.6 seconds are taken as 0.25, 0.5 and 0.6. With 0 seconds the room isn't called at
    // all.
    for (const double end = now + seconds; now < end;) room->advance_to(now = std::min(end, now + 0.25));
  }
  // What a phone reports when it is ready, with characters 10, 11 and 17 for the master and 20, 21
  // and 27 for the other. The key is the cycle at the time of the call, so a message kept from
  // before send_both_ready becomes the record of the ball now in play.
  RequestReadyDelivery ready_message(const std::string& player) const {
    // Side 0 is the master's, so the master bats while side 0 does and the other player while it
    // doesn't. This holds until a rematch swaps the sides.
    const bool master = player == "master", bats = master == (room->score().batting_side() == 0);
    RequestReadyDelivery ready;
    ready.IsPlayerIsBatting = bats ? "1" : "0";
    ready.CurrentBallkey = std::to_string(cycle);
    ready.BatsManIndex = master ? 10 : 20;
    ready.NonStrikerIndex = master ? 11 : 21;
    ready.BowlerIndex = master ? 17 : 27;
    return ready;
  }
  void send_both_ready() {
    for (auto& seat : room->seats())
      if (!seat.bot) room->on_ready(seat.id, ready_message(seat.id));
    // Counted after both messages, which must carry the same key. A message built from here on
    // belongs to the next ball.
    ++cycle;
  }
  std::string batter() const { return room->score().batting_side() == 0 ? "master" : "other"; }
  std::string bowler() const { return room->score().batting_side() == 0 ? "other" : "master"; }
  void play_ball(int outcome, const std::string& message = "") {
    // The bowler's delivery has to come first, because the room ignores an outcome while nothing
    // has been bowled.
    room->on_delivery(bowler(), "");
    room->on_outcome(batter(), outcome, message);
  }
  void play_balls(std::vector<int> outcomes) {
    for (int outcome : outcomes) {
      send_both_ready();
      play_ball(outcome);
    }
  }
  void end_match() {
    // Three overs of six balls make 18. The master scores 18 and the other nothing, so the master
    // wins.
    play_balls(std::vector(18, 1));
    play_balls(std::vector(18, 0));
    received.clear();
  }
  std::vector<int> received_codes(const std::string& player) const {
    std::vector<int> list;
    for (auto& each : received)
      if (each.player == player) list.push_back(each.message.code);
    return list;
  }
  // Searches from the newest message backwards. The result is null if no message has this code, or
  // if the newest one that has it holds another type. It points into received, so it mustn't be
  // used after received is cleared or has grown.
  template <class T>
  const T* last(const std::string& player, int code) const {
    for (auto each = received.rbegin(); each != received.rend(); ++each)
      if (each->player == player && each->message.code == code) return std::get_if<T>(&each->message.content);
    return nullptr;
  }
  // Starts a ball and returns a copy of what the player was told. The ball stays open, so
  // play_ball can follow directly.
  ResponseBothReadyDelivery next_ball(const std::string& player = "master") {
    received.clear();
    send_both_ready();
    auto* ball = last<ResponseBothReadyDelivery>(player, GameEvents::BOTH_READY_DELIVERY);
    // An ASSERT can't be used in a function that returns a value, so a missing ball is reported
    // and an empty one is returned.
    EXPECT_TRUE(ball) << player << " got no ball";
    return ball ? *ball : ResponseBothReadyDelivery();
  }
  // The winner named in this player's last special result, or "" if there is none.
  std::string announced_winner(const std::string& player) const {
    auto* result = last<Room::Texts>(player, GameEvents::MATCH_COMPLETE_SPECIAL);
    if (!result) return "";
    // The first text is the number of the winning side, "0" for the master, or a special value if
    // nobody won. That value is compared first.
    return result->at(0) == records::nobody_won ? "nobody" : result->at(0) == "0" ? "master" : "other";
  }
};

// Compares five numbers at once, so a failure prints the whole score. The target is -1 in the
// first innings. A dereferenced pointer needs its own parentheses as the argument, since the macro
// appends a member access to it.
#define EXPECT_SCORE(ball, over, balls, score, wickets, target)                                                      \
  EXPECT_EQ(std::vector({ball.Over, ball.CurrentBallsCompleted, ball.CurrentScore, ball.Wickets, ball.TargetScore}), \
            std::vector({over, balls, score, wickets, target}))

TEST_F(Match, BothPlayersGetTheSameScoreBeforeEachBall) {
  // An outcome of 10 is a wicket and brings no runs, so the score is 4 + 1 + 6 = 11 for one wicket
  // after five balls.
  play_balls({4, 1, 10, 6, 0});
  auto ball = next_ball();
  EXPECT_SCORE(ball, 0, 5, 11, 1, -1);
  EXPECT_THAT(ball.deliveryOutcomeListOfAOver, ElementsAre(4, 1, 10, 6, 0));
  EXPECT_EQ(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)->CurrentScore, 11);

  // The sixth ball ends the over: 0.5 becomes 1.0, and the list of the over's outcomes starts
  // empty again.
  play_ball(2);
  ball = next_ball();
  EXPECT_SCORE(ball, 1, 0, 13, 1, -1);
  EXPECT_THAT(ball.deliveryOutcomeListOfAOver, IsEmpty());
}

TEST_F(Match, EachSideNamesItsOwnCharacters) {
  auto ball = next_ball();
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex, ball.BowlerIndex}), ElementsAre(10, 11, 27));
  // next_ball has already started this ball, so it is played without another ready. With the 17
  // singles it completes 18 balls and 17 runs, and the target is 18.
  play_ball(0);
  play_balls(std::vector(17, 1));
  ball = next_ball();
  EXPECT_SCORE(ball, 0, 0, 0, 0, 18);
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex, ball.BowlerIndex}), ElementsAre(20, 21, 17));
}

TEST_F(Match, AcceptsOneOutcomePerBallFromTheBatter) {
  send_both_ready();
  received.clear();
  // The master bats, so a delivery from the master and a shot from the other are both out of turn.
  // Nothing may be forwarded.
  room->on_delivery("master", "ball");
  room->on_shot("other", "shot");     // this would move the opponent's batter
  room->on_outcome("master", 6, "");  // nobody has bowled
  EXPECT_THAT(received, IsEmpty());
  room->on_delivery("other", "ball");
  // After the delivery, four outcomes follow: one from the bowler, one with the impossible value
  // 7, the four that counts, and a six for a ball that is already over.
  room->on_outcome("other", 6, "");
  room->on_outcome("master", 7, "");
  room->on_outcome("master", 4, "four");
  room->on_outcome("master", 6, "");
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::DELIVERY_OUTCOME));
  EXPECT_EQ(*last<Room::Bytes>("other", GameEvents::DELIVERY_OUTCOME), "four");
  EXPECT_SCORE(next_ball(), 0, 1, 4, 0, -1);
}

TEST_F(Match, ResendsWhatAPlayerMissedOfABall) {
  play_balls({1});
  // Kept from before next_ball, so its key is that of the ball about to start. A request with it
  // tells the room that the phone hasn't seen the start.
  auto master_ready = ready_message("master");
  next_ball();
  received.clear();
  room->on_game_state_request("master", master_ready);
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::SELF_GAME_STATE, GameEvents::BOTH_READY_DELIVERY));
  EXPECT_THAT(received_codes("other"), IsEmpty()) << "the other is already playing the ball";

  room->leave("master");
  room->on_delivery("other", "ball");
  received.clear();
  room->join("master");
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::DELIVERY_SELECTED));

  room->leave("master");
  room->on_client_restart("master");
  room->first_join("master");
  received.clear();
  // A key of -1 marks a game that was restarted and knows nothing of the match. It gets the start
  // of the ball again, and then the delivery made in the meantime.
  master_ready.CurrentBallkey = "-1";
  room->on_ready("master", master_ready);
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY,
                                                    GameEvents::DELIVERY_SELECTED));
  room->leave("master");
  received.clear();
  room->join("master");
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::DELIVERY_SELECTED)) << "the game goes on this time";

  // The bowler misses both the shot and the outcome, and gets them in this order on return. The
  // ball still counts: 1 + 4 = 5 runs after two balls.
  room->leave("other");
  room->on_shot("master", "shot");
  room->on_outcome("master", 4, "four");
  received.clear();
  room->join("other");
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::SHOT_SELECTED, GameEvents::DELIVERY_OUTCOME));
  EXPECT_SCORE(next_ball(), 0, 2, 5, 0, -1);
}

TEST_F(Match, AReturningPlayerGetsTheLastBall) {
  // The master's 18 dots leave a target of 1, so the other's four ends the match while the master
  // is away. The result has to follow the outcome that explains it.
  play_balls(std::vector(18, 0));
  send_both_ready();
  room->on_delivery("master", "ball");
  room->leave("master");
  room->on_shot("other", "shot");
  room->on_outcome("other", 4, "four");
  received.clear();
  room->join("master");
  EXPECT_THAT(received_codes("master"),
              ElementsAre(GameEvents::SHOT_SELECTED, GameEvents::DELIVERY_OUTCOME, GameEvents::MATCH_COMPLETE));
}

TEST_F(Match, IgnoresAStaleOutcome) {
  // The third text of an outcome is the ball's key. Both balls here report the key "1", so the
  // second report is taken as a repetition. If it counted, the score would be 12 after two balls.
  const auto outcome_with_key = [](const char* key) {
    return *records::write_proto(records::MessageListOfString{{"6", "7", key}});
  };
  send_both_ready();
  play_ball(6, outcome_with_key("1"));
  send_both_ready();
  play_ball(6, outcome_with_key("1"));  // the batter missed the start of the ball
  EXPECT_SCORE(next_ball(), 0, 1, 6, 0, -1);
}

TEST_F(Match, RestartsAStuckBall) {
  play_balls({1});
  next_ball();
  room->on_delivery("other", "ball");
  received.clear();
  // One player asking isn't enough to start the ball again. Once the batter asks as well, it
  // restarts with the score before the ball, and the batters are known although neither request
  // has a record.
  room->on_game_state_request("other", {});
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::SELF_GAME_STATE)) << "the batter may still play it";
  room->on_game_state_request("master", {});
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY)), 0, 1, 1, 0, -1);
  EXPECT_EQ(last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY)->BatsManIndex, 10);
}

TEST_F(Match, ABowlerCannotStallTheMatch) {
  // The key is that of the first ball, so later requests with it ask for this ball's start again.
  const auto old_ready = ready_message("master");
  send_both_ready();
  room->leave("master");
  // The bowler gets no blame for these 15 seconds, so the ball may start anew after the batter's
  // return. The 14 seconds after that are the bowler's own.
  run_for(15);
  room->join("master");
  received.clear();
  room->on_game_state_request("master", old_ready);
  EXPECT_THAT(received_codes("master"), Contains(int(GameEvents::BOTH_READY_DELIVERY)))
      << "nobody bowls while the batter is away";
  run_for(14);
  received.clear();
  room->on_game_state_request("master", old_ready);
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::SELF_GAME_STATE))
      << "another start would only reset the batter's wait";
  room->on_delivery("other", "ball");
  room->on_game_state_request("master", old_ready);
  EXPECT_EQ(received_codes("master").back(), GameEvents::DELIVERY_SELECTED) << "the bowler has bowled after all";
}

TEST_F(Match, StopsRestartingABallForAnIdlePlayer) {
  for (const bool bowls : {true, false}) {
    SetUp();
    const std::string idle_player = bowls ? "other" : "master", waiting_player = bowls ? "master" : "other";
    const auto idle_ready = ready_message(idle_player), waiting_ready = ready_message(waiting_player);
    send_both_ready();
    // Both phones ask every 8 seconds. A restarted ball moves last_start on, and the loop ends 60
    // seconds after the last restart or with a result. Endless restarts would run into the limit
    // of 600, which covers both rounds because now isn't reset.
    for (double last_start = now; now < last_start + 60 && announced_winner(waiting_player).empty(); run_for(8)) {
      ASSERT_LT(now, 600) << "the idle player reports ready whenever the other asks";
      // For an idle batter the ball must be bowled each time, or the waiting bowler would be the
      // one who is late.
      if (!bowls) room->on_delivery("other", "ball");
      received.clear();
      room->on_game_state_request(waiting_player, waiting_ready);
      room->on_game_state_request(idle_player, idle_ready);
      if (last<ResponseBothReadyDelivery>(waiting_player, GameEvents::BOTH_READY_DELIVERY)) last_start = now;
    }
    room->on_result_request(waiting_player);
    EXPECT_EQ(announced_winner(waiting_player), waiting_player);
  }
}

TEST_F(Match, ResendsAMissedOutcome) {
  // The record still has the key of the ball being played, which shows that this phone missed the
  // outcome. The later request carries the next key, so the outcome isn't sent again.
  const auto other_ready = ready_message("other");
  send_both_ready();
  play_ball(4, "four");
  received.clear();
  room->on_game_state_request("other", other_ready);
  ASSERT_TRUE(this->last<Room::Bytes>("other", GameEvents::DELIVERY_OUTCOME));
  EXPECT_EQ(*this->last<Room::Bytes>("other", GameEvents::DELIVERY_OUTCOME), "four");
  received.clear();
  room->on_game_state_request("other", ready_message("other"));
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::SELF_GAME_STATE)) << "already known";
}

TEST_F(Match, ADuplicateReadyDoesNotStartTheNextBall) {
  const auto other_ready = this->ready_message("other");
  send_both_ready();
  room->on_delivery("other", "ball");
  // These repeat the record for the ball in play. They mustn't be kept as a ready for the next
  // ball, or the master's ready would start it while the other still plays.
  for (int times = 0; times < 3; ++times) room->on_ready("other", other_ready);
  room->on_outcome("master", 1, "");
  received.clear();
  room->on_ready("master", this->ready_message("master"));
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY))
      << "the other still plays the last ball";
}

TEST_F(Match, ForwardsAnInningsLastBallFromTheBattersRecord) {
  play_balls(std::vector(17, 1));
  send_both_ready();
  room->on_delivery("other", "ball");
  const auto other_ready = ready_message("other");
  // The outcome of the last ball never arrives by itself. The batter's next record brings it: a
  // result of 4 from a player who no longer bats. The innings ends at 17 + 4 = 21, so the target
  // is 22.
  auto next = ready_message("master");
  next.IsPlayerIsBatting = "0";
  next.DeliveryResult = 4;
  next.CurrentBallkey = "next";
  room->on_ready("master", next);
  received.clear();
  room->on_game_state_request("other", other_ready);
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::SELF_GAME_STATE, GameEvents::DELIVERY_OUTCOME));
  EXPECT_EQ(room->score().batting_side(), 1);
  auto second_ready = ready_message("other");
  second_ready.CurrentBallkey = "next";
  room->on_ready("other", second_ready);
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)), 0, 0, 0, 0, 22);
}

TEST_F(Match, InningsEndByOversWicketsOrTarget) {
  struct Case {
    const char* name;
    std::vector<int> first, second;
    std::vector<std::string> result;  // 0: the master won
  };
  // Seven wickets end an innings before its overs do, as the two cases with sevens show.
  const std::vector<int> dots(18, 0), sevens(7, 10);
  // Fills the innings up with dots to 18 balls. The comma expression resizes the lambda's own copy
  // and then returns it.
  const auto padded_to_innings = [&](std::vector<int> start) { return start.resize(18), start; };
  for (auto& [name, first, second, result] : std::vector<Case>{
           {"defended", padded_to_innings({6}), padded_to_innings({4, 1}), {"0", "0"}},
           {"chased in the first over", padded_to_innings({6}), {6, 1}, {"1", "0"}},
           {"all out", padded_to_innings({1}), sevens, {"0", "0"}},
           {"all out first", sevens, {1}, {"1", "0"}},
           {"level: more sixes", padded_to_innings({4, 2}), padded_to_innings({6}), {"1", "1"}},
           {"level: more boundaries", padded_to_innings({1, 1, 1, 1}), padded_to_innings({4}), {"1", "1"}},
           {"level: more wickets taken", padded_to_innings({1, 10}), padded_to_innings({1}), {"1", "1"}},
           {"level in everything", dots, dots, {"0", "1"}},
       }) {
    SCOPED_TRACE(name);
    SetUp();
    play_balls(first);
    // If the first list didn't complete the innings, the second would go to the wrong side, so the
    // test stops here.
    ASSERT_EQ(room->score().batting_side(), 1);
    play_balls(second);
    for (auto& player : {"master", "other"}) {
      auto* winner = last<Room::Texts>(player, GameEvents::MATCH_COMPLETE);
      ASSERT_TRUE(winner);
      // The first text names the winning side, and the second is "1" in the four cases with level
      // scores. For 4 + 2 against 6, one six beats none and the other wins. If nothing separates
      // the sides, the master is named.
      EXPECT_EQ(*winner, result);
    }
  }
}

struct Reviews : Match {
  RequestReadyDelivery review_message;
  // Plays the balls and reports both phones ready for the next, one of them with a review. The
  // reviewer's message comes second, so it is the one that starts the ball. It is kept in
  // review_message for tests that repeat it.
  ResponseBothReadyDelivery ball_after_review(const std::vector<int>& balls, bool by_batter = true) {
    play_balls(balls);
    const std::string bats = batter(), bowls = bats == "master" ? "other" : "master",
                      &reviewer = by_batter ? bats : bowls;
    review_message = ready_message(reviewer);
    review_message.IsReviewUsed = true;
    room->on_ready(by_batter ? bowls : bats, ready_message(by_batter ? bowls : bats));
    room->on_ready(reviewer, review_message);
    return *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
  }
};

TEST_F(Reviews, ReverseAWicketInBothInnings) {
  for (const int target : {-1, 19}) {
    SCOPED_TRACE(target);
    // For the second innings the master first makes 18, which gives the target of 19. After that
    // the other player bats and reviews.
    if (target > 0) {
      start_match({"master", 1}, {"other", 2});
      play_balls(std::vector(18, 1));
    }
    const std::string bats = batter(), bowls = bats == "master" ? "other" : "master";
    const auto ball = ball_after_review({4, 10});
    // The wicket turns into a dot. The ball itself still counts, so there are two balls, 4 runs
    // and no wicket.
    EXPECT_SCORE(ball, 0, 2, 4, 0, target);
    EXPECT_THAT(ball.deliveryOutcomeListOfAOver, ElementsAre(4, 0));
    EXPECT_EQ(ball.Played.back().DeliveryResult, 0) << "the bowler loses the wicket, too";
    EXPECT_TRUE(ball.IsReviewUsed);
    // The ball is stuck, so the same record arrives again. It must not reverse a second wicket.
    room->on_game_state_request(bowls, {});
    room->on_game_state_request(bats, review_message);
    EXPECT_FALSE(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)->IsReviewUsed);
  }
}

TEST_F(Reviews, ReverseTheLastWicketOfAnOver) {
  // The review comes after the over has ended, so it must reach back across the start of the new
  // one: 1.0 without a wicket.
  const auto ball = ball_after_review({0, 0, 0, 0, 0, 10});
  EXPECT_SCORE(ball, 1, 0, 0, 0, -1);
  EXPECT_TRUE(ball.IsReviewUsed);
}

TEST_F(Reviews, AreRefusedToTheBowler) {
  const auto ball = ball_after_review({4, 10}, false);
  EXPECT_SCORE(ball, 0, 2, 4, 1, -1);
  EXPECT_FALSE(ball.IsReviewUsed);
}

TEST_F(Reviews, ChangeNothingWithoutAWicket) {
  // The last ball is a four. The wicket before it is too old to be reversed, so one wicket
  // remains.
  const auto ball = ball_after_review({10, 4});
  EXPECT_SCORE(ball, 0, 2, 4, 1, -1);
  EXPECT_FALSE(ball.IsReviewUsed);
}

TEST_F(Reviews, ReverseNoLaterWicket) {
  ball_after_review({4, 10});
  // A new wicket falls after the successful review. The repeated record belongs to the earlier
  // one, so three balls, 4 runs and one wicket must remain.
  play_ball(10);
  room->on_game_state_request("master", review_message);  // the batter has missed the outcome, and repeats the record
  room->on_ready("other", ready_message("other"));
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)), 0, 3, 4, 1, -1);
}

TEST_F(Match, CountsAnInningsLastBallFromTheBattersRecord) {
  play_balls(std::vector(17, 1));
  send_both_ready();
  auto master = ready_message("master"), other = ready_message("other");
  // Both phones have already changed innings, and the batter's record says how the missing last
  // ball ended. The wicket adds no run, so 17 runs make a target of 18.
  std::swap(master.IsPlayerIsBatting, other.IsPlayerIsBatting);
  master.CurrentBallkey = other.CurrentBallkey = "later";
  master.DeliveryResult = wicket;
  run_for(200);
  room->on_ready("master", master);
  room->on_ready("other", other);
  const auto& ball = *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
  EXPECT_SCORE(ball, 0, 0, 0, 0, 18);
  EXPECT_EQ(ball.FirstInningsWickets, 1);

  room->on_delivery("master", "ball");
  room->on_shot("other", "shot");
  // Since the start of the first innings' last ball, 200 + 60 = 260 seconds have passed, more than
  // four minutes. Measured from there the new ball would already be too old to start again.
  run_for(60);
  received.clear();
  room->on_ready("master", master);
  room->on_ready("other", other);
  EXPECT_TRUE(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY))
      << "the new ball has four minutes of its own";
}

TEST_F(Match, CountsAnInningsLastBallFromTheBowlersRecordIfTheBatterHasRestarted) {
  const struct {
    const char* situation;
    // Whether the batter's shot reached the room before the restart. Without a shot the bowler's
    // report isn't believed, the innings goes on, and the target stays -1.
    bool has_hit;
    int outcome, target;
  } cases[]{{"a six", true, 6, 17 + 6 + 1},
            {"no bowler can report more than a ball can bring", true, 99, 17 + 1},
            {"before the shot, nobody can know the outcome", false, 6, -1}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.situation);
    start_match({"master", 1}, {"other", 2});
    play_balls(std::vector(17, 1));
    send_both_ready();
    room->on_delivery("other", "ball");
    if (c.has_hit) room->on_shot("master", "shot");
    room->leave("master");
    room->first_join("master");
    auto master = ready_message("master"), other = ready_message("other");
    // The restarted game can't tell how the ball ended, so the bowler's record is the one left to
    // ask. A report of 99 brings no runs, but the ball still ends the innings.
    master.CurrentBallkey = "-1";
    other.IsPlayerIsBatting = "1";
    other.DeliveryResult = c.outcome;
    other.CurrentBallkey = "later";
    room->on_ready("master", master);
    room->on_ready("other", other);
    EXPECT_EQ(last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY)->TargetScore, c.target);
  }
}

TEST_F(Match, AReturnInTimeContinuesTheMatch) {
  play_balls({4});
  // Sets how long the other may stay away. The 30 seconds below stay within the 45.
  room->limit_time_away("other", 45);
  room->leave("other");
  EXPECT_EQ(received_codes("master").back(), GameEvents::LEAVE_GAMES);
  room->on_ready("master", ready_message("master"));
  run_for(30);
  received.clear();
  room->join("other");
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::JOIN_GAMES));
  room->on_ready("other", ready_message("other"));
  // The second notice comes with the returned player's ready, after the one that the join itself
  // had sent.
  EXPECT_EQ(received_codes("master")[1], GameEvents::JOIN_GAMES) << "the master may have missed it";
  EXPECT_SCORE((*last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)), 0, 1, 4, 0, -1);
}

TEST_F(Match, ABallWaitsForARestartedGame) {
  play_balls({4});
  room->on_ready("other", ready_message("other"));
  room->leave("other");
  // A first join means the game has started afresh, so the ready it sent before is dropped. The
  // master's ready alone mustn't start the ball.
  room->first_join("other");
  received.clear();
  room->on_ready("master", ready_message("master"));
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY))
      << "a ready from before the restart doesn't count";
}

TEST_F(Match, ARestartedGameLearnsThatTheOpponentLeft) {
  send_both_ready();
  // With both gone, the one who restarts can't have heard that the opponent left, so the notice
  // has to be sent again.
  for (const char* player : {"other", "master"}) room->leave(player);
  room->first_join("other");
  auto ready = ready_message("other");
  ready.CurrentBallkey = "-1";
  received.clear();
  room->on_ready("other", ready);
  EXPECT_THAT(received_codes("other"),
              ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY, GameEvents::LEAVE_GAMES))
      << "it comes last, because the start of a ball closes the notice";
}

TEST_F(Match, ARestartedGameGetsTheCurrentBattersAndBowler) {
  // The fourth value is the master's batting order. It lets the room work out who comes in next
  // without a phone's report.
  start_match({"master", 1, false, {10, 11, 12, 13}}, {"other", 2});
  const auto ball_after = [&](int outcome, const std::string& restarted_player, const std::string& other_player) {
    send_both_ready();
    play_ball(outcome);
    auto ready = ready_message(restarted_player);
    ready.CurrentBallkey = "-1";
    // A bowler who isn't playing. A restarted game may name anybody, so the room must use its own
    // record: 27 began the over and stays on.
    ready.BowlerIndex = 29;
    room->on_ready(restarted_player, ready);
    room->on_ready(other_player, ready_message(other_player));
    return *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
  };
  auto ball = ball_after(wicket, "master", "other");
  // Character 10 is out and 12 is next in the order, joining 11. The restarted phone's own message
  // still names 10.
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(12, 11));
  EXPECT_THAT(ball.Batted, ElementsAre(10, 11, 12));
  play_ball(1);
  ball = ball_after(0, "other", "master");
  EXPECT_EQ(ball.BowlerIndex, 27) << "the bowler finishes the over";
}

TEST_F(Match, ARestartedGameMeetsTheBotsNewBatter) {
  start_match({"bot", -3, true, {10, 11, 12, 13}}, {"other", 2});
  auto ready = ready_message("other");
  ready.BatsManIndex = 10;
  ready.NonStrikerIndex = 11;  // after the wicket, the phone still names the batter who is out
  const auto next_ball = [&] {
    room->on_ready("other", ready);
    run_for(0.5);
    return *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
  };
  for (const int outcome : {wicket, 2}) {
    // The wicket brings in 12 for 10, and the two runs leave 12 on strike. The restarted game must
    // get 12 and 11, although its record names 10 and 11 throughout.
    next_ball();
    room->on_outcome("other", outcome, "");
    ready.CurrentBallkey = std::to_string(++cycle);
  }
  ready.CurrentBallkey = "-1";
  const auto ball = next_ball();
  EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(12, 11));
}

TEST_F(Match, ABallBowledAgainKeepsItsPlayers) {
  start_match({"bot", -3, true, {10, 11, 12, 13}}, {"other", 2});
  auto ready = ready_message("other");
  ready.BatsManIndex = 10;
  ready.NonStrikerIndex = 11;
  const auto players_of_ball = [&] {
    run_for(0.5);
    const auto& ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
    return std::vector{ball.BatsManIndex, ball.NonStrikerIndex, ball.BowlerIndex};
  };
  room->on_ready("other", ready);
  players_of_ball();
  room->on_outcome("other", wicket, "");
  ready.CurrentBallkey = "1";
  room->on_ready("other", ready);
  EXPECT_THAT(players_of_ball(), ElementsAre(12, 11, 27));
  // The same key as before, so this is the same ball bowled again. Its players must stay as they
  // were first announced.
  room->on_game_state_request("other", ready);
  EXPECT_THAT(players_of_ball(), ElementsAre(12, 11, 27)) << "the phone still names the batter who is out";
  // The key is one further although the room has no outcome for key 1. The swapped batters and the
  // new bowler rest on a ball that the room doesn't count, so they aren't taken over.
  ready.CurrentBallkey = "2";
  ready.BatsManIndex = 11;
  ready.NonStrikerIndex = 12;
  ready.BowlerIndex = 26;
  room->on_ready("other", ready);
  EXPECT_THAT(players_of_ball(), ElementsAre(12, 11, 27)) << "the phone has ended the over, but the outcome was lost";
}

TEST_F(Match, ARestartedGameGetsTheScoreBeforeTheResult) {
  end_match();
  // The second flag replaces the first join by an ordinary one, so on_client_restart alone has to
  // tell the room that the game knows nothing.
  for (const auto& [another_server, is_first_join_lost] : {std::pair(false, false), {false, true}, {true, false}}) {
    SCOPED_TRACE(another_server);
    room->leave("other");
    if (another_server) restart_server();
    received.clear();
    room->on_client_restart("other");
    is_first_join_lost ? room->join("other") : room->first_join("other");
    room->leave("master");  // or the game would wait for the master
    auto ready = ready_message("other");
    ready.CurrentBallkey = "-1";
    room->on_ready("other", ready);
    EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY,
                                                     GameEvents::MATCH_COMPLETE_SPECIAL));
    EXPECT_EQ(announced_winner("other"), "master");
    const auto& ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
    // The second innings is complete at 3.0 without a run, against a target of 18 + 1. The 36
    // balls are both innings, and in the last case they come from the stored match.
    EXPECT_SCORE(ball, 3, 0, 0, 0, 19);
    EXPECT_EQ(ball.Played.size(), 36) << "the career statistics need every ball";
  }
}

TEST_F(Match, TheResultComesWithTheScoreIfTheLastShotIsMissing) {
  end_match();
  received.clear();
  // The player neither restarted nor reported ready. The request alone brings the final score,
  // followed by the result.
  room->on_result_request("other");
  EXPECT_THAT(received_codes("other"),
              ElementsAre(GameEvents::BOTH_READY_DELIVERY, GameEvents::MATCH_COMPLETE_SPECIAL));
}

TEST_F(Match, NobodyBowlsTwoOversAfterARestart) {
  // The last value is one of the side's own characters who isn't picked to bowl: 13 and 23 are
  // missing from the expected bowlers below.
  start_match({"master", 1, false, {10, 11, 12, 13, 17}, 13}, {"other", 2, false, {20, 21, 22, 23, 27}, 23});
  for (const std::string player : {"other", "master"}) {  // each bowls an innings
    std::vector<int> bowlers;
    for (int over : {0, 1, 2}) {
      auto ready = ready_message(player);
      // From the second over on, the phone reports as restarted and still names its first bowler.
      // The room picks from the end of the order instead: 27 has bowled, 23 is passed over, so 22
      // follows and then 21.
      if (over) ready.CurrentBallkey = "-1";
      room->on_ready(player, ready);
      room->on_ready(batter(), ready_message(batter()));
      const auto& ball = *last<ResponseBothReadyDelivery>(player, GameEvents::BOTH_READY_DELIVERY);
      bowlers.push_back(ball.BowlerIndex);
      // The messages were sent without send_both_ready, so the key has to be moved on by hand
      // before the rest of the over.
      ++cycle;
      play_ball(0);
      play_balls(std::vector(5, 0));
    }
    EXPECT_THAT(bowlers, player == "other" ? ElementsAre(27, 22, 21) : ElementsAre(17, 12, 11));
  }
}

// A player who reconnects then can only repeat the record from before the last ball.
TEST_F(Match, AStaleRecordBringsNoOldBattersBack) {
  for (const bool bot : {false, true}) {
    start_match({"master", 1, bot, {10, 11, 12, 13, 17}, 13}, {"other", 2, false, {20, 21, 22, 23, 27}, 23});
    RequestReadyDelivery before;
    // Five dots and a wicket complete the over. 12 comes in for 10, and the change of ends puts 11
    // on strike, so the next ball has 11 and 12. 27 has just bowled, and 22 takes over.
    for (int outcome : {0, 0, 0, 0, 0, records::wicket}) {
      before = ready_message("other");
      if (bot) {
        before.BatsManIndex = 10;
        before.NonStrikerIndex = 11;  // the phone reports for both sides
      } else {
        room->on_ready("master", ready_message("master"));
      }
      room->on_ready("other", before);
      run_for(5);
      ++cycle;
      room->on_delivery("other", "");
      room->on_outcome(bot ? "other" : "master", outcome, "");
    }
    if (!bot) room->on_game_state_request("master", std::nullopt);
    room->on_game_state_request("other", before);
    run_for(5);
    const auto& ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
    EXPECT_THAT(std::vector({ball.Over, ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(1, 11, 12));
    EXPECT_EQ(ball.BowlerIndex, 22);
  }
}

TEST_F(Match, ARestartBetweenInningsKeepsTheTeams) {
  for (const std::string player : {"master", "other"}) {
    start_match({"master", 1, false, {10, 11, 12, 13}, 13}, {"other", 2, false, {20, 21, 22, 23}, 23});
    auto ready = ready_message(player);
    ready.CurrentBallkey = "-1";
    // These are the players of the first innings. The other side bats now, so 10 and 11 can't bat
    // and 22 can't bowl for the master.
    ready.BatsManIndex = 10;
    ready.NonStrikerIndex = 11;
    ready.BowlerIndex = 22;
    play_balls(std::vector(18, 0));
    room->on_ready(player, ready);
    const std::string other_player = player == "master" ? "other" : "master";
    room->on_ready(other_player, ready_message(other_player));
    const auto& ball = *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
    EXPECT_THAT(std::vector({ball.BatsManIndex, ball.NonStrikerIndex}), ElementsAre(20, 21));
    // If the master has restarted, the room picks 12 from the master's order, passing over 13.
    // Otherwise the master's own record names 17.
    EXPECT_EQ(ball.BowlerIndex, player == "master" ? 12 : 17);
  }
}

TEST_F(Match, ACharacterCanPlayForBothSides) {
  const std::vector<std::int32_t> order{20, 21, 22, 27};
  // Both sides have the same four characters, so the record of who has bowled must be kept for
  // each side separately. 27 bowled for the other in the first innings and is still free for the
  // master.
  start_match({"master", 1, false, order, 20}, {"other", 2, false, order, 20});
  play_balls(std::vector(18, 0));
  auto ready = ready_message("master");
  ready.CurrentBallkey = "-1";
  room->on_ready("master", ready);
  room->on_ready("other", ready_message("other"));
  const auto& ball = *last<ResponseBothReadyDelivery>("master", GameEvents::BOTH_READY_DELIVERY);
  EXPECT_EQ(ball.BowlerIndex, 27) << "has only bowled for the other side";
  EXPECT_THAT(ball.Batted, ElementsAre(20, 21));
}

TEST_F(Match, ALongAbsenceLosesTheMatch) {
  play_balls({4});
  room->limit_time_away("master", 20);
  room->leave("master");
  // One second short of the limit nothing is decided, and two seconds later the match is lost. The
  // absent player hears of it on return.
  run_for(19);
  EXPECT_EQ(announced_winner("other"), "");
  run_for(2);
  EXPECT_EQ(announced_winner("other"), "other");
  EXPECT_EQ(announced_winner("master"), "");
  room->join("master");
  EXPECT_EQ(announced_winner("master"), "other");
  // Nothing later changes the result.
  room->leave("other");
  run_for(50);
  room->on_result_request("master");
  EXPECT_EQ(announced_winner("master"), "other");
}

TEST_F(Match, IfBothAreAwayTheOneWhoReturnsInTimeWins) {
  for (const bool has_returned : {true, false}) {
    SetUp();
    // A ball has been played, since a match without one has no loser.
    play_balls({4});
    room->leave("master");
    run_for(5);
    room->leave("other");
    // The master has now been away for 47 seconds, over the limit of 45, and the other for 42. A
    // return now wins. Otherwise the other reaches 46 in the next four seconds, and nobody wins.
    run_for(42);
    if (has_returned) room->join("other");
    run_for(4);
    room->join("master");
    room->join("other");
    for (auto& player : {"master", "other"}) EXPECT_EQ(announced_winner(player), has_returned ? "other" : "nobody");
  }
}

TEST_F(Match, RunsAfterTheVerdictDoNotCount) {
  // The other needs one run after these dots, so the four below would win the match if the verdict
  // hadn't been given already.
  play_balls(std::vector(18, 0));
  send_both_ready();
  room->leave("other");
  run_for(46);
  room->join("other");
  play_ball(4);
  EXPECT_EQ(announced_winner("other"), "master");
  EXPECT_THAT(received_codes("master"), Not(Contains(int(GameEvents::MATCH_COMPLETE))));
}

TEST_F(Match, AStallingPlayerLoses) {
  struct Case {
    const char* name;
    // Brings the match into the state to be judged, after both were ready for the first ball. The
    // master bats, so the other owes the delivery.
    std::function<void()> prepare;
    std::string asking_player, winner;
  };
  for (auto& [name, prepare, asking_player, winner] : std::vector<Case>{
           {"the bowler chooses no ball", [] {}, "master", "master"},
           {"the batter plays no shot", [&] { room->on_delivery("other", ""); }, "other", "other"},
           {"the bowler who owes the ball asks", [] {}, "other", "master"},
           {"only one is ready for the next ball",
            [&] {
              play_ball(1);
              room->on_ready("other", ready_message("other"));
            },
            "other", "other"},
           {"neither is ready", [&] { play_ball(1); }, "other", "nobody"},
           {"the other has gone", [&] { room->leave("master"); }, "other", "other"},
       }) {
    SCOPED_TRACE(name);
    SetUp();
    send_both_ready();
    prepare();
    run_for(0.25);
    room->on_result_request(asking_player);
    EXPECT_EQ(announced_winner(asking_player), "") << "there is still time";
    // The name is a C string, so it is compared with a std::string to compare the text and not the
    // address.
    EXPECT_EQ(received_codes(asking_player).back() == GameEvents::JOIN_GAMES, name != std::string("the other has gone"))
        << "a player who waits in vain learns that the other is back";
    run_for(60);
    room->on_result_request(asking_player);
    EXPECT_EQ(announced_winner(asking_player), winner);
    // The reason depends on whether the opponent is still connected: a present one was late, and a
    // missing one was away.
    EXPECT_EQ(room->reason(), room->opponent(asking_player)->is_here() ? "late" : "away");
  }
}

TEST_F(Match, ThinkingBrieflyIsNotStalling) {
  send_both_ready();
  // The bowler uses 58 seconds and the batter two. Together they make 60, but the time starts
  // again with the delivery, so neither is late.
  run_for(58);
  room->on_delivery("other", "");
  run_for(2);
  for (const std::string asking_player : {"master", "other"}) {
    room->on_result_request(asking_player);
    EXPECT_EQ(announced_winner(asking_player), "") << "the ball came, and the shot is only two seconds late";
    EXPECT_EQ(received_codes(asking_player).back(), GameEvents::JOIN_GAMES);
  }
}

TEST_F(Match, AnAbsentPlayerKeepsTheirTimeDuringALateBall) {
  send_both_ready();
  run_for(50);
  room->leave("master");
  // The ball is 70 seconds old, but the other owes it and so can't win by asking. The master has
  // used 20 of 45 seconds.
  run_for(20);
  room->on_result_request("other");
  EXPECT_EQ(announced_winner("other"), "") << "the asking player owes the ball";
  room->join("master");
  room->on_delivery("other", "");
  run_for(12);
  room->leave("master");
  // With the 20 seconds from before, this makes 44 of the 45 allowed.
  run_for(24);
  room->mark_unreachable("master");
  received.clear();
  room->on_result_request("other");
  EXPECT_EQ(announced_winner("other"), "") << "one second of absence is left";
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::JOIN_GAMES, GameEvents::LEAVE_GAMES))
      << "this restarts the countdown";
  run_for(1);
  EXPECT_EQ(announced_winner("other"), "nobody") << "the server's own network is down";
}

TEST_F(Match, ARestartJustInTimeLeavesTimeForTheBall) {
  const auto old_ready = ready_message("other");
  auto master_ready = ready_message("master");
  master_ready.CurrentBallkey = "-1";
  send_both_ready();
  room->on_delivery("other", "ball");
  room->leave("master");
  // Leaves 4 of the 45 seconds. Although the ball was bowled 49 seconds ago when the other asks,
  // the master has been back for only 8 and must still be allowed to play it.
  run_for(41);
  room->first_join("master");
  room->on_ready("master", master_ready);
  run_for(8);
  room->on_game_state_request("other", old_ready);
  room->on_result_request("other");
  room->on_outcome("master", 4, "");
  run_for(1);
  room->on_result_request("other");
  for (auto& player : {"master", "other"}) EXPECT_EQ(announced_winner(player), "") << "neither player is stalling";

  for (int i = 0; i < 5; ++i) {
    room->leave("master");
    room->first_join("master");
  }
  EXPECT_EQ(announced_winner("other"), "") << "the master was back in time";
  room->leave("master");
  // No time has passed since the loop began, so seconds alone can't decide this. The number of
  // absences has to count as well.
  room->advance_to(now);
  EXPECT_EQ(announced_winner("other"), "other") << "short absences can't prolong a match forever";
}

TEST_F(Match, AbsencesReduceTheTimeLeft) {
  play_balls({4, 1});
  for (int i = 0; i < 2; ++i) {
    room->leave("other");
    run_for(20);
    room->join("other");
    // Setting the limit again gives no time back: 45 - 20 - 20 leaves 5.
    room->limit_time_away("other", 45);
  }
  EXPECT_EQ(room->seats()[1].seconds_left_away, 5);
  for (int i = 0; i < 2; ++i) {
    room->leave("other");
    // Time away through the server's own fault is not charged, so two absences of 4 seconds leave
    // the 5 untouched.
    room->mark_unreachable("other");
    run_for(4);
    room->join("other");
  }
  EXPECT_EQ(room->seats()[1].seconds_left_away, 5) << "the server's own network was down";
  // A lower limit does take effect, and 4 seconds are then too long.
  room->limit_time_away("other", 3);
  room->leave("other");
  run_for(4);
  EXPECT_EQ(announced_winner("master"), "master");
}

TEST_F(Match, NobodyLosesWithoutABallOrByTheServersFault) {
  const auto has_no_loser = [&](const std::string& player) {
    auto* result = last<Room::Texts>(player, GameEvents::MATCH_COMPLETE_SPECIAL);
    return result && result->at(0) == records::nobody_won;
  };
  // No ball has been played yet, so the absence ends the match without a loser.
  room->leave("other");
  run_for(46);
  EXPECT_TRUE(has_no_loser("master"));
  EXPECT_EQ(room->reason(), "unplayed");

  for (const bool is_somebody_away : {false, true}) {
    SetUp();
    play_balls({4});
    if (is_somebody_away) room->leave("other");
    room->abort();
    // A player who is away isn't sent the result, so only the present one is checked in that
    // round.
    EXPECT_TRUE(has_no_loser("master") && (is_somebody_away || has_no_loser("other")));
    EXPECT_EQ(room->reason(), "stopped");
  }

  SetUp();
  play_balls({4});
  room->leave("other");
  room->mark_unreachable("other");
  run_for(46);
  EXPECT_TRUE(has_no_loser("master"));
  EXPECT_EQ(room->reason(), "unreachable");

  // A negative value means that the link broke that long before the stall was noticed, a positive
  // one that it broke after. A break 20 seconds before or 8 after is excused, and one 20 seconds
  // after isn't.
  for (const double seconds_after_sleep : {-20, 8, 20}) {  // the server slept, and notices broken links only now
    SCOPED_TRACE(seconds_after_sleep);
    SetUp();
    play_balls({4});
    if (seconds_after_sleep < 0) {
      room->leave("other");
      run_for(-seconds_after_sleep);
      room->on_server_stall();
    } else {
      room->on_server_stall();
      run_for(seconds_after_sleep);
      room->leave("other");
    }
    run_for(46);
    EXPECT_EQ(has_no_loser("master"), seconds_after_sleep < 20) << "much later, the player is to blame";
  }

  SetUp();
  end_match();
  room->abort();
  EXPECT_THAT(received, IsEmpty()) << "the match has a winner";
}

TEST_F(Match, ARematchStartsAtZeroWithTheOtherMaster) {
  room->leave("other");
  // Uses up 30 of the 45 seconds. The absence of 30 at the end of the test would exceed the limit
  // if this one were carried over.
  run_for(30);
  room->join("other");
  end_match();
  room->accept_rematch("master");
  EXPECT_THAT(received, IsEmpty()) << "nobody has asked for a rematch";
  room->ask_rematch("master");
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::REMATCH_CONFORMATION));
  room->accept_rematch("other");
  for (auto& player : {"master", "other"}) EXPECT_EQ(received_codes(player).back(), GameEvents::CONNECT_REMATCH);
  room->begin_rematch("master");
  EXPECT_EQ(received_codes("master").back(), GameEvents::CONNECT_REMATCH) << "only once both have begun";
  room->begin_rematch("other");
  // The text tells a phone whether it is the master now. The other is, and so bats first.
  EXPECT_THAT(*last<Room::Texts>("other", GameEvents::CONNECTED_REMATCH), ElementsAre("true"));
  EXPECT_THAT(*last<Room::Texts>("master", GameEvents::CONNECTED_REMATCH), ElementsAre("false"));
  received.clear();
  room->leave("other");
  room->join("other");
  // The match has already begun, so this repeated message must bring the same answer again and not
  // wait for the master.
  room->begin_rematch("other");
  EXPECT_THAT(*last<Room::Texts>("other", GameEvents::CONNECTED_REMATCH), ElementsAre("true"))
      << "the link broke before this arrived";

  for (auto& player : {"master", "other"}) {
    auto first = ready_message(player);
    // ready_message takes side 0 for the old master's. After the swap it belongs to the other, so
    // the batting flag is set by hand.
    first.IsPlayerIsBatting = player == std::string("other") ? "1" : "0";
    room->on_ready(player, first);
  }
  auto ball = *last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY);
  EXPECT_SCORE(ball, 0, 0, 0, 0, -1);
  EXPECT_THAT(ball.Played, IsEmpty()) << "or the last match's sixes would decide a tie";
  EXPECT_EQ(ball.BatsManIndex, 20);
  room->on_outcome("master", 6, "");
  EXPECT_EQ(room->score().current_innings().runs, 0) << "the master bowls now";
  room->on_delivery("master", "");
  room->on_outcome("other", 6, "");
  EXPECT_EQ(room->score().current_innings().runs, 6);

  received.clear();
  room->refuse_rematch("master");
  room->ask_rematch("master");
  EXPECT_THAT(received, IsEmpty()) << "late messages don't end the new match";
  room->leave("other");
  run_for(30);
  EXPECT_FALSE(room->result()) << "absences in the last match don't count";
}

TEST_F(Match, ARematchIsRefusedIfAPlayerDeclinesOrLeaves) {
  end_match();
  room->ask_rematch("master");
  room->refuse_rematch("other");
  EXPECT_EQ(received_codes("master").back(), GameEvents::REJECT_REMATCH);
  received.clear();
  room->leave("other");
  // The question comes 4 seconds after the link broke, and the refusal follows one second later,
  // so the absence before the question counts too.
  run_for(4);
  room->ask_rematch("master");
  run_for(1);
  EXPECT_EQ(received_codes("master").back(), GameEvents::REJECT_REMATCH);
  room->join("other");
  room->ask_rematch("master");
  room->leave("master");
  room->accept_rematch("other");
  run_for(4);
  EXPECT_EQ(received_codes("other").back(), GameEvents::REJECT_REMATCH) << "the master didn't wait for the answer";
  room->join("master");
  room->ask_rematch("master");
  room->leave("other");
  run_for(4);
  EXPECT_EQ(received_codes("master").back(), GameEvents::REJECT_REMATCH) << "the other left without an answer";
  room->join("other");
  room->ask_rematch("master");
  room->accept_rematch("other");
  room->begin_rematch("other");
  run_for(11);
  room->begin_rematch("master");
  // The last message is still the one from the agreement. No CONNECTED_REMATCH has followed, so
  // the new match hasn't begun.
  EXPECT_EQ(received_codes("master").back(), GameEvents::CONNECT_REMATCH)
      << "after so long, nobody waits for the master";
}

TEST_F(Match, ABriefDisconnectDoesNotRefuseARematch) {
  end_match();
  room->leave("other");
  room->ask_rematch("master");
  run_for(1);
  // The question was asked during the absence, so it is delivered on return. The acceptance below
  // reaches the master in the same way.
  room->join("other");
  EXPECT_EQ(received_codes("other").back(), GameEvents::REMATCH_CONFORMATION);
  room->leave("master");
  room->accept_rematch("other");
  run_for(1);
  room->join("master");
  EXPECT_EQ(received_codes("master").back(), GameEvents::CONNECT_REMATCH);
  // Searches the messages to both players, so a refusal that was followed by something else would
  // be found, too.
  EXPECT_THAT(received,
              Not(Contains(testing::Field(&Received::message,
                                          testing::Field(&Room::Message::code, int(GameEvents::REJECT_REMATCH))))));
  room->begin_rematch("master");
  // The master's wish to begin must not outlast the broken link, or the other would start alone.
  room->leave("master");
  received.clear();
  room->begin_rematch("other");
  EXPECT_THAT(received_codes("other"), IsEmpty()) << "it doesn't begin with an absent player";
}

// Each phone asks before it hears the other's question.
TEST_F(Match, ARematchBeginsIfBothPlayersAskAtTheSameTime) {
  const std::pair<const char*, std::function<void()>> mishaps[]{
      {"none", [] {}},
      {"a question arrives twice", [&] { room->ask_rematch("master"); }},
      {"a link breaks",
       [&] {
         room->leave("other");
         room->join("other");
       }},
      {"a game is restarted", [&] {
         room->leave("other");
         room->on_client_restart("other");
         room->join("other");
       }}};
  for (auto& [mishap, happen] : mishaps) {
    SetUp();
    end_match();
    // The second question counts as a yes to the first, so both phones are told to connect without
    // an acceptance.
    for (auto& player : {"master", "other"}) room->ask_rematch(player);
    for (auto& player : {"master", "other"})
      EXPECT_EQ(received_codes(player).back(), GameEvents::CONNECT_REMATCH) << mishap;
    received.clear();  // as if both had been lost
    happen();
    // One player's begin sends the request to connect again, which replaces the lost one for the
    // opponent.
    room->begin_rematch("master");
    EXPECT_EQ(received_codes("other").back(), GameEvents::CONNECT_REMATCH) << mishap;
    room->begin_rematch("other");
    // The old result is gone once the new match has begun.
    EXPECT_FALSE(room->result()) << mishap;
  }
}

TEST_F(Match, ABotIsReadySoonAfterThePlayer) {
  start_match({"bot", -3, true}, {"other", 2});
  // The room goes by the player's name although the bot has the master's place.
  EXPECT_EQ(room->id(), "other");
  auto ready = ready_message("other");
  room->on_ready("other", ready);
  // The bot needs a moment: it isn't ready after a quarter of a second, but is within three
  // quarters.
  run_for(0.25);
  EXPECT_THAT(received_codes("other"), ElementsAre(GameEvents::SELF_READY_DELIVERY));
  run_for(0.5);
  EXPECT_EQ(last<ResponseBothReadyDelivery>("other", GameEvents::BOTH_READY_DELIVERY)->BatsManIndex, 20)
      << "all taken from the player's record";
  room->on_outcome("other", 4, "");
  EXPECT_EQ(room->score().current_innings().runs, 4) << "the player's phone plays the bot, too";
  room->on_result_request("other");
  // The winner is side 0, the bot's. The player who asks is the one who has kept the match
  // waiting.
  EXPECT_EQ(*last<Room::Texts>("other", GameEvents::MATCH_COMPLETE_SPECIAL), (Room::Texts{"0", "0"}))
      << "a bot never stalls";
  room->ask_rematch("other");
  EXPECT_EQ(received_codes("other").back(), GameEvents::REJECT_REMATCH) << "at once";

  start_match({"master", 1}, {"bot", -3, true});
  room->on_ready("master", ready_message("master"));
  run_for(0.5);
  EXPECT_THAT(received_codes("master"), ElementsAre(GameEvents::SELF_READY_DELIVERY, GameEvents::BOTH_READY_DELIVERY,
                                                    GameEvents::DELIVERY_SELECTED))
      << "a bowling bot doesn't stall either";
}

TEST_F(Match, LimitsAFloodOfEmojis) {
  for (int i = 0; i < 1000; ++i) {
    // A thousand messages in one second, of which between four and six get through.
    room->advance_to(now += 0.001);
    room->on_chat("master", "1$2");
  }
  EXPECT_THAT(received_codes("other").size(), testing::AllOf(testing::Ge(4u), testing::Le(6u)));
}

TEST_F(Match, ClosesWhenNobodyCanReturn) {
  EXPECT_FALSE(room->can_be_removed());
  play_balls(std::vector(18, 1));
  play_balls(std::vector(18, 0));
  run_for(21);  // both have seen the result
  room->leave("master");
  EXPECT_FALSE(room->can_be_removed());
  room->leave("other");
  EXPECT_FALSE(room->can_be_removed()) << "the result may have been lost with the links";
  // Both links broke after the result was sent, so the room waits a minute for a player who may
  // still come back for it.
  run_for(61);
  EXPECT_TRUE(room->can_be_removed());

  SetUp();
  room->leave("master");
  // The match ends while the master is away, and the other is there to see it. From then on the
  // room is kept for the master alone, even for an hour.
  run_for(66);
  room->leave("other");
  run_for(3600);
  EXPECT_FALSE(room->can_be_removed()) << "a player whose game was killed gets the result at the next start";
  room->first_join("master");
  room->leave("master");
  run_for(1);
  // A first join delivers the result, so a second is enough here in place of the minute above.
  EXPECT_TRUE(room->can_be_removed()) << "the player has the result now";

  room = std::make_unique<Room>(Room::Player{"a", 1}, Room::Player{"b", 2}, 3, now, [](auto&...) {});
  run_for(46);
  EXPECT_TRUE(room->can_be_removed()) << "nobody ever came";

  Room::Player bot{"b", -1};
  bot.bot = true;
  for (const bool has_joined : {false, true}) {  // a thousand such rooms a second would stall the server
    room = std::make_unique<Room>(Room::Player{"a", 1}, bot, 3, now, [](auto&...) {});
    if (has_joined) {
      room->first_join("a");
      room->leave("a");
      run_for(46);
    }
    // Account 2 isn't in this room, so its new match changes nothing. Account 1 is, and is
    // recognised by the account although the player id is a new one.
    room->on_new_match({"c", 2});
    EXPECT_FALSE(room->can_be_removed());
    room->on_new_match({"c", 1});
    // If the player had joined, the room still waits out the minute for links that broke. If not,
    // it can go at once.
    if (has_joined) run_for(61);
    EXPECT_TRUE(room->can_be_removed()) << "the player is in another match";
  }
}

}  // namespace
