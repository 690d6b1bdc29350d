// Plays tutorial levels from the first event to the last.
#include "engine/render/mesh_renderer.hpp"
#include "engine/script/script.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/core/event_bus.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/people/characters.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/batting/crease.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/bowling/swipe_deliveries.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_clips.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/tutorial/lessons/lesson.hpp"
#include "game/tutorial/lessons/onboarding_game_logic.hpp"
#include "game/tutorial/lessons/onboarding_innings_manager_c.hpp"
#include "game/tutorial/lessons/onboarding_innings_start_c.hpp"
#include "game/tutorial/lessons/onboarding_over_change_c.hpp"
#include "game/tutorial/lessons/onboarding_sector_highlighter.hpp"
#include "game/tutorial/lessons/onboarding_teams.hpp"
#include "game/tutorial/onboarding_batting_intro_controller_c.hpp"
#include "game/tutorial/onboarding_bowling_intro_controller_c.hpp"
#include "game/tutorial/onboarding_narration_controller.hpp"
#include "game/tutorial/onboarding_victory_defeat_anim_c.hpp"
#include "tests/game/game_test.hpp"
#include "tests/game/visible_content.hpp"

namespace game {

namespace {

using Score = OnboardingGameLogic;

// Plays tutorial levels without a person and checks the events, the score and what the coach says.
// EventRecorder listens to a range of bus events and keeps them in order; the fixture Lessons puts
// it into a node that outlives scene changes, and its helpers count events and wait for them. A
// typical test calls play, which forgets old events, waits for a moment of a ball, swipes and
// looks at the result. Two groups at the end need no playing: one checks the level records, the
// other feeds results to the score logic directly.
struct EventRecorder : Component {  // records the events of the bus, with their times
  struct RecordedEvent {
    EventID id;
    double time_seconds;  // real seconds
    std::string text;
    double speed;  // time scale
  };
  std::vector<RecordedEvent> events;
  // The listener gets a payload without an id, so each event has its own instance of this
  // function.
  template <EventID id>
  void record(const Payload& payload) {
    const auto* texts = payload.texts();
    // Texts of the payload joined by bars, such as 0|5|3; a payload without texts gives an empty
    // string.
    std::string text;
    for (std::size_t i = 0; texts && i < texts->size(); ++i) text += (i ? "|" : "") + (*texts)[i];
    events.push_back({id, std::chrono::duration<double>(now().real).count(), text, time_scale()});
  }
  // Registers first and calls itself with the next id until last is reached. The ids are made by
  // adding 1, so the range follows the values of the enum.
  template <EventID first, EventID last>
  void record_range() {
    PalvEventHandler::AddListener(first, {this, &EventRecorder::record<first>}, -10);
    if constexpr (first < last) record_range<EventID(first + 1), last>();
  }
};

struct Lessons : GameTest {
  Ref<EventRecorder> recorder;

  Lessons() {
    seed_random(3);
    auto node = spawn("Ear");
    node->keep_across_scenes();
    recorder = node->add<EventRecorder>();
    // Registered before a level starts, so its first events are kept as well.
    recorder->record_range<ONBOARDING_EVENT_READY_DELIVERY, ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO>();
  }
  void play(const std::string& level) {
    // Counts and indices of the helpers start again with each level.
    recorder->events.clear();
    run_step("lesson " + level);
    world.run(100ms);
  }
  int count(EventID id) const {
    return int(std::ranges::count(recorder->events, id, &EventRecorder::RecordedEvent::id));
  }
  // times counts from the last clear, and events that have already come count too: to wait for a
  // second ball, ask for 2. Returns false after the given seconds of simulated time. It also
  // presses Continue, since the coach's dialogue would otherwise hold up the level.
  bool wait_for_event(EventID id, int times = 1, int seconds = 60) {
    for (int frame = 0; frame < 60 * seconds; ++frame) {
      if (count(id) >= times) return true;
      const auto& coach = OnboardingNarrationController::instance;
      if (coach && coach->continueButton->active()) coach->ContinueToNextDialogue();
      world.step(RealTime(1s) / 60);
    }
    return false;
  }
  // index counts from 0 among events with this id, and goes down only at a match: with 1, the
  // first match makes it 0 and the second is returned. The reference is valid until another event
  // is recorded, as the vector may then move its elements.
  const EventRecorder::RecordedEvent& event(EventID id, int index = 0) const {
    for (auto& each : recorder->events)
      if (each.id == id && index-- == 0) return each;
    throw KeyNotFound("event " + std::to_string(id));
  }
  // Pairs the events by index, so both have to occur once for each ball up to that one.
  double seconds_between(EventID first, EventID second, int index = 0) const {  // seconds
    return event(second, index).time_seconds - event(first, index).time_seconds;
  }
  // Starts from a fixed point, then gives the game 400 ms to react, which also counts towards the
  // timing of a ball.
  void swipe(int right, int up) {
    run_step("swipe 540,960 " + std::to_string(right) + " " + std::to_string(up) + " 0.1");
    world.run(400ms);
  }
};

}  // namespace

TEST_F(Lessons, UntouchedBallsKeepTheirTiming) {
  play("2");
  // The third ball is compared with the start of the next one, so four are needed.
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_READY_DELIVERY, 4));
  EXPECT_EQ(
      (std::array{recorder->events[0].id, recorder->events[1].id, recorder->events[2].id}),
      (std::array{ONBOARDING_EVENT_ON_INNINGS_START, ONBOARDING_EVENT_ON_OVER_START, ONBOARDING_EVENT_READY_DELIVERY}));
  // A little more than two steps of 1/60 s, which take 0.033 s.
  constexpr double frame = 0.04;
  for (int ball = 0; ball < 3; ++ball) {
    SCOPED_TRACE(ball);
    EXPECT_NEAR(seconds_between(ONBOARDING_EVENT_READY_DELIVERY, ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, ball),
                0.75, frame);
    EXPECT_NEAR(seconds_between(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY,
                                ONBOARDING_EVENT_SET_DELIVERY_NUMBER_SPEED, ball),
                ball == 0 ? 3.6 : 3.5, frame);
    EXPECT_EQ(event(ONBOARDING_EVENT_RECEIVED_SHOT_SELECTED, ball).text, "0|5|3|0|1|0|0");
    EXPECT_NEAR(event(ONBOARDING_EVENT_READY_DELIVERY, ball + 1).time_seconds -
                    event(ONBOARDING_EVENT_ON_UPDATING_SCORES, ball).time_seconds,
                2, frame)
        << "leaves time to read the coach's comment";
  }
  EXPECT_EQ(OnboardingInningsManager_C::instance->objBallsLeftText->text, "5 Balls") << "of eight";
  // An untouched ball counts as no input, not as a late miss.
  EXPECT_EQ(count(ONBOARDING_EVENT_ON_NO_INPUT), 3);
  EXPECT_EQ(count(ONBOARDING_EVENT_ON_LATE_MISS), 0);
  EXPECT_EQ(Score::pCurrentTeamScore(), 0);
}

TEST_F(Lessons, ASecondTryIsEasier) {
  std::vector<int> runs;
  for (const char* level : {"2", "3"}) {
    play(level);
    for (const bool is_retry : {false, true}) {
      if (is_retry) OnboardingVictoryDefeatAnim_C::instance->OnClickRetry();
      // The first try has already sent this event. Without the clear, the wait would end at once
      // and read the first try's runs.
      recorder->events.clear();
      ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
      runs.push_back(the_match().runs_required());
    }
  }
  // Level 2 asks for 15 runs and then 10, level 3 for 16 and then 12.
  EXPECT_EQ(runs, (std::vector{15, 10, 16, 12}));
}

TEST_F(Lessons, OnlyTheLastLevelHasItsOwnRoleIcon) {
  for (int level : {0, 3, 5, 6}) {
    play(std::to_string(level));
    EXPECT_EQ(OnboardingInningsStart_C::instance->currentRoleImg->picture, level == 6 ? "ui/role_1" : "ui/role_3")
        << level;
  }
}

TEST_F(Lessons, AnUnlimitedTaskShowsDashes) {
  play("1");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
  world.run(1s);
  const auto& display = *OnboardingInningsManager_C::instance;
  for (const auto& [label, text] : {std::pair{display.objBallsLeftText, "-- Balls"},
                                    {display.objWicketsLeftText, " -- Wickets"},
                                    {display.ballsLeft2, "--"}}) {
    EXPECT_EQ(label->text, text);
    // The right text in a hidden label would pass the first check.
    EXPECT_TRUE(label->node().active()) << text;
  }
}

TEST_F(Lessons, TheOverChangeShowsTheRunsStillNeeded) {
  play("2");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_UPDATING_SCORES, 3));
  // The balls are left alone, so these 4 runs are the only ones: 15 - 4 = 11. The over has six of
  // the level's eight balls, so 2 remain.
  Score::UpdateEventsOnEndOfDelivery(4);
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_OVER_COMPLETED));
  world.run(1500ms);
  EXPECT_EQ(OnboardingOverChange_C::instance->targetText->text, "Need 11 RUNS in 2 Balls");
}

TEST_F(Lessons, ShowsAReminderBeforeTheBall) {
  AutoPlayer::start_playing();
  play("0");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
  world.run(600ms);
  // The reminder is the last line of the level's narration.
  EXPECT_EQ(OnboardingNarrationController::instance->dialogueText->text,
            read_coach_lines().battingNarrationData[0].back().dialouge);
  AutoPlayer::stop_playing();
  for (const bool has_arrow : {true, false}) {
    play(has_arrow ? "2" : "3");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
    world.run(3s);
    const auto& ring = *find_any<BpLengthIndicator>();
    EXPECT_TRUE(ring.bounceIndicatorRing->active());
    EXPECT_EQ(ring.way->active(), has_arrow) << "the arrow beside the ring";
  }
}

TEST_F(Lessons, AnEarlySwipeIsExplained) {
  play("2");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_SET_DELIVERY_NUMBER_SPEED));
  // The bowler still has the ball here. Such a swipe isn't judged as a shot: the ball ends as no
  // input, and the coach gives the reason.
  swipe(-200, -20);
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_NO_INPUT));
  EXPECT_TRUE(
      OnboardingNarrationController::instance->dialogueText->text.ends_with("Let it leave his hand, then swipe."));
}

TEST_F(Lessons, TheCoachCommentsOnEachSwipe) {
  play("2");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_SET_DELIVERY_NUMBER_SPEED));
  const auto lines = read_coach_lines().OnboardingShotOutcomeDialogues.GetTutorialDialogues(2);
  constexpr int sector = 7;
  // Set by hand like the events below, since no real shot selects a sector here.
  CharactersBattingLogic3::selectedSector = sector;
  struct {
    EventID event;
    Payload payload;
    const CoachDialogues::Lines& lines;
  } swipes[]{{ONBOARDING_EVENT_ON_EARLY_MISS, {}, lines.earlyMiss},
             {ONBOARDING_EVENT_ON_LATE_MISS, {}, lines.lateMiss},
             {ONBOARDING_EVENT_ON_NO_INPUT, {}, lines.noInput},
             {ONBOARDING_EVENT_ON_OK_TIMMING, sector, lines.okExecution},
             {ONBOARDING_EVENT_ON_PERFECT_TIMMING, sector, lines.perfectExecution}};
  for (auto& swipe : swipes) {
    PalvEventHandler::TriggerEvent(swipe.event, swipe.payload);
    const std::string& said = OnboardingNarrationController::instance->dialogueText->text;
    // One of several lines may be chosen, so any line of the right list will do.
    EXPECT_TRUE(std::ranges::count(swipe.lines, said)) << swipe.event << ": " << said;
  }
}

// Some balls can be hit in several directions. Praise for one that no ring or arrow shows would teach it.
TEST_F(Lessons, OnlyTheShownDirectionIsPraised) {
  for (const int level : {0, 2, 3})
    for (const Vector2 direction : {Vector2{-1, 0}, {0, -1}, {1, 0}}) {
      AutoPlayer::start_playing();  // level 0 begins with swipes at nothing
      play(std::to_string(level));
      ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
      AutoPlayer::stop_playing();
      // Set after play, which loads the level. Six balls can bring 36 runs at most, so neither the
      // target nor the wickets end the level early.
      Score::battingLevel.WicketsLeft = Score::battingLevel.winCondition.Target = 100;
      const auto praise =
          read_coach_lines().OnboardingShotOutcomeDialogues.GetTutorialDialogues(level).perfectExecution;
      for (int ball = 1; ball <= 6; ++ball) {
        ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_START_NEW_DELIVERY, ball));
        // A swipe at this moment is well timed, so only its direction decides about the praise.
        world.run(900ms);
        swipe(int(250 * direction.x), int(250 * direction.y));
        world.run(1500ms);
        const std::string delivery = AllDeliveries2::GetDeliveryKey();
        const std::string& said = OnboardingNarrationController::instance->dialogueText->text;
        // Works both ways: the shown direction must be praised and the others must not. For
        // vectors of length 1, a product above 0.9 means less than about 26 degrees between them.
        EXPECT_EQ(std::ranges::count(praise, said) > 0,
                  dot(BpLengthIndicator::swipe_direction(delivery), direction) > 0.9f)
            << "level " << level << ", " << delivery << ", swipe " << direction.x << "," << direction.y << ": " << said;
      }
    }
}

TEST_F(Lessons, ThePraiseDependsOnTheHitsDirection) {
  play("1 retry");  // its first ball doesn't stop in the air
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_READY_DELIVERY));
  // Kept in a variable, as lines may refer into it.
  const CoachLines all = read_coach_lines();
  const auto& lines = all.OnboardingShotOutcomeDialogues.GetTutorialDialogues(1).perfectExecution;
  // Pairs of a sector and the index of its line: 3 and 4 get the first line, 2 and 5 the second.
  for (const auto& [sector, line] : {std::pair{2, 1}, {3, 0}, {4, 0}, {5, 1}}) {
    Score::SetSelectedShotSector(sector);
    PalvEventHandler::TriggerEvent(ONBOARDING_EVENT_ON_PERFECT_TIMMING, sector);
    EXPECT_EQ(OnboardingNarrationController::instance->dialogueText->text, lines.at(std::size_t(line))) << sector;
  }
}

TEST_F(Lessons, TheTaskIsShownBeforeTheFirstSwipe) {
  play("0");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_BATTING_INTRO));
  world.run(1s);
  const auto& task = *OnboardingBattingIntroController_C::instance->task;
  EXPECT_EQ(visible_content(task.tickHolder->node()), "Swipe left: follow the finger.");
  EXPECT_NEAR(task.tickHolder->at().y, 0, 1) << "below the upper edge";
}

TEST_F(Lessons, TheTaskMakesRoomForTheComment) {
  struct {
    EventID event;
    std::string levels;  // levels in which the task moves
  } comments[]{{ONBOARDING_EVENT_ON_NO_INPUT, ""},
               {ONBOARDING_EVENT_ON_SECTOR_MISMATCH, "3"},
               {ONBOARDING_EVENT_ON_EARLY_MISS, "2"},
               {ONBOARDING_EVENT_ON_OK_TIMMING, "123"}};
  for (const char* level : {"1", "2", "3"}) {
    play(level);
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
    auto& display = *OnboardingInningsManager_C::instance;
    for (auto& [event, levels] : comments) {
      // Brings the task back to its place, so a move for one comment isn't taken for a move for
      // the next.
      display.StartScreenTransition(false);
      world.run(600ms);
      const Vector2 old_position = display.objectiveRect->at();
      PalvEventHandler::TriggerEvent(event, event == ONBOARDING_EVENT_ON_EARLY_MISS ? Payload() : Payload(3));
      world.run(600ms);
      // In level 2, the lists "2" and "123" contain the level, so the task moves for the early
      // miss and for the OK hit but stays for the other two.
      EXPECT_EQ(display.objectiveRect->at() != old_position, levels.find(level) != levels.npos)
          << event << ", level " << level;
    }
  }
}

TEST_F(Lessons, BattersSwapAfterAnOddNumberOfRuns) {
  play("3");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_READY_DELIVERY));
  for (const auto& [runs, batters_swap] : {std::pair{1, true}, {2, false}, {3, true}, {4, false}, {0, false}}) {
    // Read anew each time, because the swaps add up: after 1 and 3 runs the first striker is back.
    const int striker = the_match().striker();
    OnboardingTeams::instance->EndOfDelivery(runs, 0);
    EXPECT_EQ(the_match().striker() != striker, batters_swap) << runs;
  }
}

TEST_F(Lessons, TheBallStopsUntilTheSwipeIsCorrect) {
  play("1");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO));
  EXPECT_NEAR(seconds_between(ONBOARDING_EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO),
              0.45, 0.04);
  const int faced = Score::pCurrentTeamBallsFaced();
  // The ball has no time limit that these 20 s would reach.
  world.run(20s);
  for (int i = 0; i < 10; ++i) swipe(-200, -20);
  EXPECT_TRUE(Ball2Controller2_C::instance->is_paused());
  EXPECT_EQ(OnboardingInningsManager_C::instance->timingWindowFeedbackText->text, "Wrong Shot");
  // A reference, so both comparisons below read what the label shows at that time.
  const auto& says = OnboardingNarrationController::instance->dialogueText->text;
  EXPECT_EQ(says, read_coach_lines().timmingIntroShotOutComeDialogues.sectorMissMatch.at(0));
  world.run(3s);
  EXPECT_EQ(says, read_coach_lines().battingNarrationData[1].back().dialouge) << "the task again";
  EXPECT_EQ(count(ONBOARDING_EVENT_ON_SECTOR_MISMATCH), 10);
  // Ten wrong swipes cost nothing: no shot is selected and the ball isn't counted as faced.
  EXPECT_EQ(count(ONBOARDING_EVENT_RECEIVED_SHOT_SELECTED), 0);
  EXPECT_EQ(Score::pCurrentTeamBallsFaced(), faced);

  swipe(200, -20);
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_UPDATING_SCORES));
  EXPECT_EQ(DeliveryResult::pDeliveryResult(), 6);
  EXPECT_NEAR(seconds_between(ONBOARDING_EVENT_RECEIVED_SHOT_SELECTED, ONBOARDING_EVENT_ON_PERFECT_TIMMING), 1.5, 0.04);
  EXPECT_EQ(count(ONBOARDING_EVENT_ON_CORRECT_TIMMING_INTRO_INPUT), 1);
}

// A lit sector that is too narrow for a thumb has no arrow.
TEST_F(Lessons, ASwipeNearAnArrowOfTheWaitingBallIsRight) {
  play("1");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO));
  // Angles in degrees; the index is the sector's number, as sector_of_swipe returns it.
  constexpr std::array arrows{15, 50, 97, 145, 172, 197, 232, 282, 332, 355};  // in the middle of each sector
  const auto& sectors = find_any<OnboardingSectorHighlighter>()->sectorObjects;
  int arrow_count = 0;
  for (std::size_t i = 0; i < sectors.size(); ++i) {
    if (!sectors[i]->node().active() || sectors[i]->mesh.name.ends_with("_plain")) continue;
    ++arrow_count;
    // An arrow at 50 is tried at 35 and 65; both have to fall into a lit sector, though not
    // necessarily the same one.
    for (const int error : {-15, 15})
      EXPECT_TRUE(sectors.at(std::size_t(sector_of_swipe(arrows.at(i) + error)))->node().active())
          << i << ", " << error;
  }
  // Also shows that the loop has tested something.
  EXPECT_EQ(arrow_count, 4);
}

TEST_F(Lessons, AnEarlierMistakeDoesNotHideThePraise) {
  play("1");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO));
  // Without the helper's 400 ms, the right swipe follows while the comment on the wrong one is
  // fresh.
  run_step("swipe 540,960 -200 -20 0.05");
  world.run(150ms);
  swipe(200, -20);
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_PERFECT_TIMMING));
  const std::string praise = OnboardingNarrationController::instance->dialogueText->text;
  ASSERT_NE(praise, "");
  // What the mistake has started must not replace the praise later.
  world.run(1s);
  EXPECT_EQ(OnboardingNarrationController::instance->dialogueText->text, praise);
}

TEST_F(Lessons, TheNormalTimingBarFollowsTheIntro) {
  play("1");
  const auto intro_bounds = the_match().meter_bounds(3);
  AutoPlayer::start_playing();
  // The length of the intro isn't fixed here: ball is the total of counted balls to wait for, and
  // the loop goes on until is_timing_intro is false.
  for (int ball = 1; is_timing_intro(); ++ball)
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_UPDATING_SCORES, ball)) << "the intro never ended";
  EXPECT_GE(count(ONBOARDING_EVENT_ON_CORRECT_TIMMING_INTRO_INPUT), 2);
  EXPECT_NE(the_match().meter_bounds(3), intro_bounds);
  EXPECT_EQ(count(ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO), 1) << "only the first ball waits for the swipe";
}

TEST_F(Lessons, SwipesAreJudgedByTheirTime) {
  // The same swipe, 300 ms later, is too late.
  for (const auto& [swipe_delay, word] : {std::pair{900ms, "Perfect Shot"}, {1200ms, "Too Late"}}) {
    play("3");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_START_NEW_DELIVERY));
    world.run(swipe_delay);
    run_step("swipe 540,960 -250 0 0.05");
    world.run(200ms);
    EXPECT_EQ(find_any<OnboardingInningsManager_C>()->timingWindowFeedbackText->text, word);
  }
}

TEST_F(Lessons, AMissedBallIsFollowedByTheNext) {  // whatever ended the last lesson
  play("3");
  // The only wicket left, so being bowled ends the level and leaves the bowled flag set for the
  // next one.
  Score::battingLevel.WicketsLeft = 1;
  run_step("deliver 0_1_51");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_GAME_COMPLETED)) << "the batter is bowled";
  ASSERT_TRUE(DeliveryResult::pIsPlayerBowled());
  play("5");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
  world.run(500ms);
  run_step("swipe CurrentDelivery -300 300 0.1");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_READY_DELIVERY, 2));
  // The swiped ball misses the stumps, and the old flag must not end this lesson.
  EXPECT_EQ(count(ONBOARDING_EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME), 0);
  EXPECT_EQ(count(ONBOARDING_EVENT_ON_GAME_COMPLETED), 0);
}

TEST_F(Lessons, TheBallComesAfterAnAbsence) {
  // The first ball of level 2 gets its speed 3.6 s after both sides are ready, so 3400 is just
  // before that.
  for (int milliseconds : {0, 50, 200, 1000, 3400}) {  // after both sides are ready
    play("2");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
    world.run(std::chrono::milliseconds(milliseconds));
    run_step("minimise");
    world.run(5s);
    run_step("restore");
    EXPECT_TRUE(wait_for_event(ONBOARDING_EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, 1, 10)) << milliseconds;
  }
}

TEST_F(Lessons, ABallIsBowledAfterTheTimeLimit) {
  play("5");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
  world.run(200ms);
  const auto& coach = *OnboardingNarrationController::instance;
  EXPECT_EQ(coach.dialogueText->text, "Quick! Drag the card onto the far stumps.");
  EXPECT_GE(coach.chatBubbleRect->node().local.scale.x, 1) << "the advice is readable during the countdown";
  // 200 and 3800 ms make 4 s, and 200 more make 4.2 s: the ball has to start between the two.
  world.run(3800ms);
  EXPECT_EQ(count(ONBOARDING_EVENT_START_NEW_DELIVERY), 0);
  world.run(200ms);
  EXPECT_EQ(count(ONBOARDING_EVENT_START_NEW_DELIVERY), 1);
}

TEST_F(Lessons, TheCoachExplainsWhyABallMissed) {
  // A reference to the pointer, not to the coach, so it stays right when a level creates a new
  // one.
  const auto& coach = OnboardingNarrationController::instance;
  const auto says = [&](const char* word) { return coach->dialogueText->text.find(word) != std::string::npos; };
  struct {
    const char *swipe, *said;
  } balls[]{{"-350 700", "left"}, {"350 700", "right"}, {"0 100", "over"}};
  for (auto& ball : balls) {
    SCOPED_TRACE(ball.said);
    play("5");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
    world.run(500ms);
    run_step(std::string("swipe CurrentDelivery ") + ball.swipe + " 0.1");
    EXPECT_TRUE(until([&] { return says(ball.said); }, 15s)) << coach->dialogueText->text;
  }
  // The level of the last round goes on; its second ball gets no swipe.
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, 2));
  until([&] { return says("Time was up"); });
  EXPECT_TRUE(coach->dialogueText->text.starts_with("Time was up")) << "no swipe: " << coach->dialogueText->text;
}

TEST_F(Lessons, TheCoachPraisesOnlyBallsThatThePupilBowled) {
  const auto& coach = OnboardingNarrationController::instance;
  play("5");
  for (const bool drags : {true, false}) {  // without a drag, the ball repeats the last one
    // Events aren't cleared in between, so the second round waits for the second of each.
    const int ball = drags ? 1 : 2;
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, ball));
    world.run(500ms);
    if (drags) run_step("swipe CurrentDelivery 78 800 0.1");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, ball));
    world.run(500ms);
    // The repeated ball hits the stumps as well, but the praise gives way to a reminder.
    EXPECT_EQ(coach->dialogueText->text,
              drags ? "Right into the stumps!" : "Lucky! It went without you. Drag the card onto the far stumps!");
  }
}

TEST_F(Lessons, TheBowlerStaysInViewAfterTheLastBall) {
  for (const bool won : {true, false}) {
    play("5");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY));
    world.run(500ms);
    run_step("swipe CurrentDelivery -350 700 0.1");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_READY_DELIVERY, 2));
    const auto& hip = *find_any<BowlerController2>()->bowlerHip;
    const Vector3 old_position = hip.position();
    // Called directly, so both endings are seen without bowling a whole level.
    OnboardingVictoryDefeatAnim_C::instance->ShowVictoryDefeatAnimation(won);
    world.run(500ms);
    EXPECT_LT(length(hip.position() - old_position), 0.6f) << won;
  }
}

TEST_F(Lessons, EachHitOnTheStumpsCounts) {
  for (int level : {5, 6}) {
    SCOPED_TRACE(level);
    // Level 5 needs 2 hits and level 6 needs 3.
    const int needed_hits = level - 3;
    play(std::to_string(level));
    for (int ball = 1; ball <= needed_hits; ++ball) {
      ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, ball));
      // One hit fewer than needed must not be enough.
      EXPECT_FALSE(Score::pHasTargetAchievedForBowlingTut());
      world.run(500ms);
      // Counts the coming ball, too: level 5 shows 9 before the first ball and 8 before the
      // second.
      EXPECT_EQ(visible_content(OnboardingBowlingIntroController_C::instance->task->ballsLeft->node()),
                "Balls left " + std::to_string((level == 5 ? 9 : 12) + 1 - ball));
      // this ball turns
      run_step(level == 5 ? "swipe CurrentDelivery 78 800 0.1" : "swipe CurrentDelivery 15 600 0.1");
      ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, ball));
    }
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_GAME_COMPLETED));
    EXPECT_TRUE(Score::pHasTargetAchievedForBowlingTut());
    EXPECT_EQ(Score::pCurrentTeamBallsFaced(), needed_hits);
    EXPECT_TRUE(OnboardingBowlingIntroController_C::instance->task->ticks.at(std::size_t(needed_hits - 1))->active());
  }
}

TEST_F(Lessons, ABatterIsReplacedOnlyBetweenBalls) {
  // Tells batters apart by the names of their meshes, because the index in the match can change
  // before the body does.
  const auto striker = [] {
    std::string looks;
    for (const auto& part : OnboardingTeams::instance->batsmanHeadParent->get_all<MeshRenderer>())
      looks += part->mesh.name + " ";
    return looks;
  };
  play("3");
  run_step("deliver 0_1_51");
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME)) << "the batter is bowled";
  const std::string first = striker();
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_BATSMAN_CHANGED));
  world.run(500ms);
  // The event has come, but the new batter appears only when the next ball is ready.
  EXPECT_EQ(striker(), first);
  ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, 2));
  EXPECT_NE(striker(), first);
  EXPECT_NE(the_match().striker(), the_match().non_striker());
}

TEST_F(Lessons, SlowMotionLastsAsLongAsTheFielderMoves) {
  AutoPlayer::start_playing();
  const auto is_level_over = [&] { return count(ONBOARDING_EVENT_ON_GAME_COMPLETED) > 0; };
  // Returns the game time at which the speed becomes slow or normal again. The end of the level
  // stops the wait too, so callers have to ask is_level_over before they use the time.
  const auto time_when_speed_changes = [&](bool slow) {
    until([&] { return (time_scale() < 1) == slow || is_level_over(); }, 3min);
    return now().game;
  };
  constexpr int max_levels = 5;
  // Whether a hit is shown slowly depends on the play, so up to five tries are made; the first
  // that can be measured decides.
  for (int level = 0; level < max_levels; ++level) {
    play("3");
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_READY_DELIVERY));
    const double start = time_when_speed_changes(true);
    if (is_level_over()) continue;  // no hit was shown slowly
    const auto& bodies = FieldingManagerNew_M::instance->fielders;
    const auto catcher = std::ranges::find_if(bodies, [](auto& body) { return body->isActive; });
    ASSERT_NE(catcher, bodies.end());
    const float fielder_seconds = (*catcher)->fielderAnimation->collectAnimationLength;
    const int balls = count(ONBOARDING_EVENT_READY_DELIVERY);
    const double end = time_when_speed_changes(false);
    // Then the slow motion may have been shorter than the animation, so this try says nothing.
    if (is_level_over() || count(ONBOARDING_EVENT_READY_DELIVERY) > balls) continue;  // these end it, too
    EXPECT_NEAR(end - start, fielder_seconds, 0.05);
    return;
  }
  FAIL() << "no slow motion within a level";
}

TEST_F(Lessons, EveryLevelCanBeWon) {
  AutoPlayer::start_playing();
  for (int level : {0, 1, 2, 3, 5, 6}) {
    SCOPED_TRACE(level);
    play(std::to_string(level));
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_GAME_COMPLETED, 1, 300));
    // Levels 2 and 3 only have to end here; for the others the goal has to be reached.
    if (level < 2) EXPECT_TRUE(Score::pHasTargetAchieved());
    if (level > 4) EXPECT_TRUE(Score::pHasTargetAchievedForBowlingTut());
    // Slow motion of one ball must be over when the next is ready.
    for (auto& each : recorder->events)
      if (each.id == ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY) EXPECT_EQ(each.speed, 1);
    EXPECT_EQ(time_scale(), 1) << "slow motion has ended";
  }
}

TEST_F(Lessons, LevelsLeaveNoStateBehind) {
  AutoPlayer::start_playing();
  std::size_t objects = 0;
  for (int time = 0; time < 10; ++time) {
    SCOPED_TRACE(time);
    // Levels 3 and 2 take turns, so each starts after the other.
    play(time % 2 ? "2" : "3");
    const std::vector first{ONBOARDING_EVENT_ON_INNINGS_START, ONBOARDING_EVENT_ON_OVER_START,
                            ONBOARDING_EVENT_READY_DELIVERY, ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY,
                            ONBOARDING_EVENT_SET_DELIVERY_NUMBER_SPEED};
    // Waits for a later event than the five above, so ids has at least five entries before it is
    // cut.
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_RECEIVED_SHOT_SELECTED, 1));
    std::vector<EventID> ids;
    for (auto& each : recorder->events) ids.push_back(each.id);
    ids.resize(first.size());
    EXPECT_EQ(ids, first);
    world.run(500ms);
    // The first round sets the number, and every later round has to have the same at this moment.
    if (time == 0) objects = every_node().size();
    EXPECT_EQ(every_node().size(), objects);
  }
}

TEST_F(Lessons, AMatchDoesNotAffectALesson) {
  AutoPlayer::start_playing();
  std::vector<std::string> shots[2];
  for (int time : {0, 1}) {
    if (time == 1) {  // a left-hander was bowled in a super over
      // Settings that a match can leave behind; they must not change how the lesson goes.
      PalvenorConfig::IS_RIGHTY_BATSMAN = false;
      PalvenorConfig::MAX_OVERS = 1;
      PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER = true;
      DeliveryResult::isPlayerBowled = true;
    }
    seed_random(7);
    play("3");
    // Seeded again, because loading may use up random numbers, and not equally many in both
    // rounds.
    seed_random(7);
    ASSERT_TRUE(wait_for_event(ONBOARDING_EVENT_ON_GAME_COMPLETED, 1, 200));
    for (auto& each : recorder->events)
      if (each.id == ONBOARDING_EVENT_START_NEW_DELIVERY || each.id == ONBOARDING_EVENT_RECEIVED_SHOT_SELECTED)
        shots[time].push_back(each.text);
  }
  EXPECT_EQ(shots[0], shots[1]);
}

// ---- the records

struct LevelRecords : GameTest {
  OnboardingLevelsSO levels = read_levels();
};

TEST_F(LevelRecords, AreComplete) {
  for (auto* set : {&levels.battingLevelsScriptableObjects, &levels.retryBattingLevelsScriptableObjects}) {
    ASSERT_EQ(set->size(), 4u);
    for (std::size_t i = 0; i < set->size(); ++i) {
      SCOPED_TRACE("batting level " + std::to_string(i));
      const auto& level = (*set)[i];
      // One bowler for each begun over: 8 balls give (8 + 5) / 6 = 2.
      EXPECT_EQ(level.bowlers.size(), level.canChangeBowler ? std::size_t((level.Balls + 5) / 6) : 1u);
      EXPECT_EQ(level.playerTeamConfig.fault(), std::nullopt);
      EXPECT_EQ(level.opponentTeamConfig.fault(), std::nullopt);
      for (auto* side : {&level.playerTeamConfig, &level.opponentTeamConfig})
        EXPECT_EQ(std::ranges::count(side->tmChar, 0), 0) << "only character 0 is out to wrong shots";
      for (auto& bowler : level.bowlers) {
        EXPECT_EQ(CharacterSystem4_Data::GetRp(bowler.bowlerID), 1) << "all shots are judged from this side";
        EXPECT_EQ(
            std::ranges::count(level.opponentTeamConfig.field, std::to_string(bowler.bowlerID), &FieldPlacement::id), 0)
            << "or the bowler would stand on the field twice";
        EXPECT_EQ(bowler.deliveries.size(), 6u);
        for (auto* balls : {&bowler.deliveries, &bowler.introDeliveries})
          for (auto& swipe : *balls) EXPECT_TRUE(SwipeToBpcMapping::swipeToBpcDictionary().contains(swipe)) << swipe;
      }
    }
    EXPECT_EQ((*set)[1].bowlers[0].introDeliveries.size(), 2u);
  }
  for (auto* set : {&levels.bowlingLevelScriptableObjects, &levels.retryBowlingLevelScriptableObjects})
    for (auto& level : *set) {
      EXPECT_GE(level.Deliveries.size(), 6u);
      // Leaves room for at least one miss.
      EXPECT_GT(level.ballsLimit, level.wicketHitTarget);
    }
}

// ---- the score

TEST(LessonScore, EndsLevelsByGoalBallsOrWickets) {
  // The score is static, so another test could have left its own behind.
  reset_statics();
  using Goal = OnboardingBattingLevelWinConditionTypes;
  OnboardingBattingLevelScriptableObject chase;
  chase.Balls = 6;
  chase.WicketsLeft = 2;
  chase.winCondition = {Goal::runs, 12};
  // Copied before the goals are changed, so sixes keeps the 6 balls and 2 wickets of chase.
  auto sixes = chase, endless = chase;
  sixes.winCondition = {Goal::six, 2};
  endless.unlimitedBalls = endless.unlimitedWickets = true;
  struct Case {
    const char* name;
    // The levels have to outlive the cases, which only refer to them.
    const OnboardingBattingLevelScriptableObject& level;
    std::vector<int> balls;
    int score;
    bool won, ended;
  };
  // Scores go on past the target: 6 + 4 + 4 = 14 of 12. A wicket adds no runs, and the second one
  // ends the level, as WicketsLeft is 2. For sixes, two results of 6 count, whatever the score.
  for (const Case& c : {Case{"past the target", chase, {6, 4, 4}, 14, true, true},
                        {"just the runs asked for", chase, {6, 4, 2}, 12, true, true},
                        {"one run is missing", chase, {6, 4, 1}, 11, false, false},
                        {"out of balls", chase, {1, 1, 0, 1, 1, 1}, 5, false, true},
                        {"the last wicket", chase, {6, wicket, 1, wicket}, 7, false, true},
                        {"one wicket is left", chase, {6, wicket, 1}, 7, false, false},
                        {"runs don't count", sixes, {6, 4, 4}, 14, false, false},
                        {"two sixes", sixes, {6, 4, 6}, 16, true, true},
                        {"no limits", endless, {0, 0, 0, wicket, wicket, wicket, 1}, 1, false, false}}) {
    SCOPED_TRACE(c.name);
    // Also clears the score of the case before.
    Score::InitDataForBatting(c.level);
    for (int result : c.balls) {
      // Counts the ball; its result follows separately.
      Score::BowlNextDelivery();
      Score::UpdateEventsOnEndOfDelivery(result);
    }
    EXPECT_EQ(Score::pCurrentTeamScore(), c.score);
    EXPECT_EQ(Score::pHasTargetAchieved(), c.won);
    EXPECT_EQ(Score::pHasMatchEnded(), c.ended);
  }
}

TEST(LessonScore, CanRequireHitsInARow) {
  for (bool in_a_row : {false, true}) {
    OnboardingBowlingLevelScriptableObject level;
    level.wicketHitTarget = 2;
    level.ballsLimit = 6;
    level.shouldHitWicketConsecutively = in_a_row;
    Score::InitDataForBowling(level);
    // Two hits with a miss between them reach the target of 2 in total but not in a row.
    for (bool hit : {true, false, true}) {
      Score::BowlNextDelivery();
      Score::HasBolwed(hit);
      Score::UpdateEventsOnEndOfDeliveryForBowlingTut();
    }
    EXPECT_EQ(Score::pHasTargetAchievedForBowlingTut(), !in_a_row);
    if (!in_a_row) continue;
    // Three of six balls are used, so three misses bring the level to its limit, and only the last
    // may end it.
    for (int ball = 4; ball <= 6; ++ball) {
      EXPECT_FALSE(Score::pHasMatchEnded()) << "before ball " << ball;
      Score::BowlNextDelivery();
      Score::HasBolwed(false);
      Score::UpdateEventsOnEndOfDeliveryForBowlingTut();
    }
    EXPECT_TRUE(Score::pHasMatchEnded()) << "after the last ball";
  }
}

}  // namespace game
