// The offline match that teaches beginners.
#include "engine/render/mesh_renderer.hpp"
#include "engine/script/script.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/event_bus.hpp"
#include "game/core/people/characters.hpp"
#include "game/match/first_match/swipe_tutorial_c.hpp"
#include "game/match/first_match/tutorial_controller_c.hpp"
#include "game/match/first_match/tutorial_manager.hpp"
#include "game/match/flow/game_over_m.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/bowlers_target.hpp"
#include "game/pitch/bowling/bowling_swipe_input_handler.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/bowling/run_up_suspense.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "tests/game/game_test.hpp"
#include "tests/game/unreachable_servers.hpp"

namespace game {

namespace {

// Notes the key of each delivery that starts while it is enabled; the event carries the key as its
// first text.
struct DeliveryRecorder : Component {
  std::vector<std::string> balls;
  void on_delivery(const Texts& delivery) { balls.push_back(delivery.at(0)); }
  void enabled() override {
    PalvEventHandler::while_enabled(EVENT_START_NEW_DELIVERY, {this, &DeliveryRecorder::on_delivery});
  }
};

struct BeginnersMatch : GameTest {
  const UnreachableServers unreachable_servers;
  BeginnersMatch() {
    max_wait = 10min;
    // A fixed seed, set before the scene loads, makes the run repeatable.
    seed_random(5);
    load_scene(0);
    world.step(1ms);
  }
  // Goes from a place in the batting order to the character there and on to its timing level, so
  // two calls show whether the match has changed the opening batters.
  static int timing_level(int position) {
    return CharacterSystem4_Data::GetCharacterTimingWindowLevel(
        PlayerRoster2::instance().teamConfiguration.GetBattingOrder(position));
  }
};

}  // namespace

TEST_F(BeginnersMatch, WaitsForSwipesAndRestoresTheBatters) {
  // Without a loaded team there is no batting order to ask for.
  ASSERT_TRUE(until([] { return !PlayerRoster2::instance().teamConfiguration.tmChar.empty(); }));
  // Taken before the match begins, because the lesson raises both to 6 and must give these back
  // later.
  const std::array own_levels{timing_level(0), timing_level(1)};
  run_step("match beginner");
  const double start_time = now().game;
  ASSERT_TRUE(until([] { return TutorialManager::is_active() && SwipeTutorial_C::isInputGiven; }));
  EXPECT_LT(now().game, start_time + 20) << "no search for an opponent is needed";
  // Compared as angles, since the lengths of the two vectors may differ. atan2(x, y) counts from
  // straight up.
  const Vector2 hint = SwipeTutorial_C::instance->shown_direction(),
                arrow = BpLengthIndicator::swipe_direction(AllDeliveries2::GetDeliveryKey());
  EXPECT_NEAR(std::atan2(hint.x, hint.y), std::atan2(arrow.x, arrow.y), 0.01f) << "the finger swipes along the arrow";
  EXPECT_EQ((std::array{timing_level(0), timing_level(1)}), (std::array{6, 6}));
  const double pause_time = now().game;
  // The world runs for a minute, yet game time must stand still until a swipe comes.
  world.run(60s);
  EXPECT_EQ(now().game, pause_time) << "the ball moved on without a swipe";
  EXPECT_EQ(find_any<RunUpSuspense>()->shown->alpha, 0) << "the display of the run-up is over";

  auto node = spawn("Watcher");
  // A change of scene would otherwise take the recorder with it.
  node->keep_across_scenes();
  auto recorder = node->add<DeliveryRecorder>();
  AutoPlayer::start_playing();
  ASSERT_TRUE(until([&] { return recorder->balls.size() >= 5; }));
  // These are balls two to six of the match; resize drops what came beyond them.
  recorder->balls.resize(5);  // the first ball was already in the air
  EXPECT_EQ(recorder->balls, (std::vector<std::string>{"0_1_1419", "0_1_1419", "0_1_0705", "0_1_0705", "0_1_0705"}));
  ASSERT_TRUE(until([] { return !the_match().player_bats(); }));
  // The levels must be back as soon as the innings changes, not just when the match is left.
  EXPECT_EQ((std::array{timing_level(0), timing_level(1)}), own_levels);
  ASSERT_TRUE(until([] { return !is_scene_loaded("DevarurADU"); }));
}

TEST_F(BeginnersMatch, ASwipeWithoutHurryIsPerfect) {
  run_step("match beginner");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  // Two seconds of thinking must cost nothing, as game time is stopped meanwhile.
  world.run(2s);
  const Vector2 swipe = SwipeTutorial_C::instance->shown_direction();  // copies the finger on the screen
  run_step("swipe 540,960 " + std::to_string(int(swipe.x)) + " " + std::to_string(int(swipe.y)) + " 0.1");
  ASSERT_TRUE(until([] { return Batting_M::instance->isShotSelected; }));
  world.run(500ms);
  EXPECT_EQ(BatsmanController2::instance->GetSelectedTimingWindow(), 1);
  EXPECT_TRUE(CharactersBattingLogic3::hasPlayedCorrectShot);
  EXPECT_TRUE(until([] { return !find_any<BpLengthIndicator>()->way->active(); })) << "the green help disappears";
}

TEST_F(BeginnersMatch, MarksCatchingFieldersWithAGlove) {
  run_step("match beginner");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  const auto ring = find_any<BpLengthIndicator>();
  EXPECT_TRUE(ring->way->active()) << "while the ball waits for the swipe";
  // The names of the shown gloves are strung together: "13" means gloves 1 and 3.
  for (const auto& [ball, direction, expected] :
       {std::tuple{"0_1_1419", Vector2{1, 0}, "13"}, {"0_1_0705", Vector2{-1, 0}, "68"}}) {
    ring->show_arrow_for(ball);
    EXPECT_EQ(ring->swipe_direction(ball), direction);
    std::string gloves;
    for (const auto& glove : ring->gloves->children())
      if (glove->active()) gloves += glove->name;
    EXPECT_EQ(gloves, expected) << ball;
  }
  // Moves the first six fielders elsewhere; the arrow has to be shown again for the gloves to
  // follow.
  std::ranges::copy(std::array{12, 2, 18, 8, 16, 6}, FieldingManagerNew_M::instance->currentFielderPositions.begin());
  ring->show_arrow_for("0_1_1419");
  EXPECT_FALSE(ring->gloves->find("3")->active()) << "nobody waits there any more";
}

TEST_F(BeginnersMatch, TheBowlingHintEndsWhenTheCardIsTouched) {
  run_step("match beginner first=bowl");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  EXPECT_EQ(the_match().bowler(), PlayerRoster2::instance().teamConfiguration.GetBowlingOrder(0))
      << "only a batting beginner meets the practice bowler";
  world.run(3s);
  const Vector2 glow = BowlersTarget::instance->direction_to_glow();
  ASSERT_NE(glow, Vector2());
  const auto& finger = SwipeTutorial_C::instance->swipeFinger->node();
  const auto card = find_any<BowlingSwipeInputHandler>()->currentDelivery->node().position();
  float nearest = 1000;
  // The finger keeps moving, so about two seconds are watched (120 frames of 16 ms) and its
  // closest approach counts.
  for (int frame = 0; frame < 120; ++frame) {
    world.run(16ms);
    // Measured from the card, because the glow is given as a direction from there.
    nearest = std::min(nearest, length(Vector2{finger.position().x - card.x, finger.position().y - card.y} - glow));
  }
  EXPECT_LT(nearest, 30) << "the finger leads to the glowing part of the pitch";
  const auto& trail = SwipeTutorial_C::instance->trail->node();
  // Waits for the trail to show, or the last check would pass without the swipe hiding anything.
  ASSERT_TRUE(until([&] { return trail.active(); }));
  run_step("swipe CurrentDelivery 0 300 0.5");
  world.run(100ms);
  EXPECT_FALSE(SwipeTutorial_C::isInputGiven || trail.active());
}

TEST_F(BeginnersMatch, LeavingRestoresTheBatters) {
  ASSERT_TRUE(until([] { return !PlayerRoster2::instance().teamConfiguration.tmChar.empty(); }));
  const std::array own_levels{timing_level(0), timing_level(1)};
  run_step("match beginner");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  // Leaves in mid-innings, a way out that skips the change of sides after which the levels are
  // otherwise back.
  GameOver_M::instance->GoToMainMenu();
  ASSERT_TRUE(until([] { return !is_scene_loaded("DevarurADU"); }));
  EXPECT_EQ((std::array{timing_level(0), timing_level(1)}), own_levels);
}

TEST_F(BeginnersMatch, ShowsNoHintForAMissedBall) {
  run_step("match beginner");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  // Lets the first ball pass without a swipe. A hint that comes after it must not stop time again,
  // since nothing is left to hit.
  time_scale(1);  // as if the hint came later
  ASSERT_TRUE(until([] { return Batting_M::instance->IsDefaultDeliverySent(); }));
  TutorialManager::instance->tutorialBatting->ShowBattingTutorial();
  EXPECT_EQ(time_scale(), 1);
}

TEST_F(BeginnersMatch, LessonsPauseTheMatch) {
  run_step("match beginner first=bowl");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  auto& lesson = *TutorialController_C::instance;
  lesson.ShowInningsStartTutorial();
  // Half a second before the video ends the button is hidden, and half a second after it shown.
  // The length is given as RealTime, because game time is stopped.
  world.run(RealTime(1s) * int(lesson.videoLength) - 500ms);
  EXPECT_FALSE(lesson.doneButton->active());
  world.run(1s);
  EXPECT_TRUE(lesson.doneButton->active());
  EXPECT_EQ(time_scale(), 0);
  lesson.DisableTutorial();
  EXPECT_EQ(time_scale(), 1);

  // Four calls show one button each; the fifth ends the lesson and sets the counter back to 0 for
  // the next time.
  for (int step = 0; step < 4; ++step) {
    lesson.ShowNextBattingTutorial();
    EXPECT_TRUE(lesson.battingButtons.at(std::size_t(step))->active());
  }
  lesson.ShowNextBattingTutorial();
  EXPECT_TRUE(lesson.doneButton->active());
  EXPECT_EQ(TutorialController_C::battingTutorialId, 0);
  lesson.DisableTutorial();
}

TEST_F(BeginnersMatch, ALessonsBallNeedsALongPressOnTheCard) {
  run_step("match beginner first=bowl");
  ASSERT_TRUE(until([] { return SwipeTutorial_C::isInputGiven; }));
  auto recorder = spawn("Watcher")->add<DeliveryRecorder>();
  auto& lesson = *TutorialController_C::instance;
  auto& bowling = *TutorialManager::instance->tutorialBowling;
  bowling.StartOfNewOver(-1, 2);
  bowling.ShowBowlingTutorialForFourthLevel();
  world.run(7s);
  EXPECT_EQ(time_scale(), 0);
  // The first press is too short: the check at the start of the second round still finds no ball.
  // Three seconds are enough, so exactly one is bowled.
  for (RealTime press_time : {1s, 3s}) {
    EXPECT_EQ(recorder->balls, std::vector<std::string>());
    lesson.OnDeliveryCardSelected(0);
    world.run(press_time);
    lesson.OnDeliveryCardRelease();
    world.run(1s);
  }
  EXPECT_EQ(recorder->balls, std::vector<std::string>{"0_1_1206"});
  EXPECT_EQ(time_scale(), 1);
}

}  // namespace game
