// What a pupil sees at each moment of a ball, and in which lessons.
#include "engine/script/script.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/core/event_bus.hpp"
#include "game/tutorial/onboarding_narration_controller.hpp"
#include "tests/game/app/view_table.hpp"
#include "tests/game/game_test.hpp"

namespace game {

namespace {

// Plays seven lessons in turn, 0 to 3 for batting and 4 to 6 for bowling, and compares what is
// visible at fixed moments of a ball with a table. Events of the bus start a delayed look at the
// screen, which goes into a column for its moment; the looks of a lesson together go into a column
// for that lesson. The test calls start_lesson, steps the world until has_ended, waits for the
// last look and then calls end_lesson.
constexpr int batting_lessons = 4, lessons = 7;

struct LessonRecorder : Component {
  // ended is 4 and first_lesson is 6, so column 5 stays empty and shows as a blank between moments
  // and lessons. With four lesson columns, 6 to 9, there are 10.
  enum Column { choice, flight, hit, counted, ended, first_lesson = ended + 2, column_count = first_lesson + 4 };
  Tally views{column_count};
  int lesson = 0;
  bool has_ended = false;

  void start_lesson(int number) {
    lesson = number;
    has_ended = false;
    run_step("lesson " + std::to_string(number));
  }
  void end_lesson() {
    // Lesson 5 is a bowling lesson, so it goes to the bowling row, column 6 + 5 % 4 = 7. Column 9
    // stays empty there, as bowling has three lessons.
    const int column = first_lesson + lesson % batting_lessons;
    // The exchange also empties the set, so the next lesson starts with nothing seen.
    views.add(lesson < batting_lessons, std::size_t(column), std::exchange(seen_in_lesson_, {}));
  }
  Routine see(float delay, Column moment) {
    co_await seconds(delay);
    VisibleElements visible;
    visible.run();
    visible.add_meshes();
    // lesson is read after the delay, so a look has to finish before the next start_lesson.
    views.add(lesson < batting_lessons, moment, visible.seen);
    // Comes after views.add, since merging standard sets moves elements out of the source.
    seen_in_lesson_.merge(visible.seen);
  }
  void on_both_ready() { start(see(0.7f, choice)); }
  void on_release() { start(see(0.25f, flight)); }
  void on_contact() { start(see(0.4f, hit)); }
  void on_counted() { start(see(0.3f, counted)); }
  void on_completed() {
    // Set at once so that the test stops stepping; the last look follows three seconds later.
    has_ended = true;
    start(see(3, ended));
  }
  void enabled() override {
    const auto listen = [this](EventID event, void (LessonRecorder::*listener)()) {
      PalvEventHandler::while_enabled(event, {this, listener}, 100);
    };
    listen(ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, &LessonRecorder::on_both_ready);
    listen(ONBOARDING_EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, &LessonRecorder::on_release);
    listen(ONBOARDING_EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, &LessonRecorder::on_contact);
    listen(ONBOARDING_EVENT_ON_UPDATING_SCORES, &LessonRecorder::on_counted);
    listen(ONBOARDING_EVENT_ON_GAME_COMPLETED, &LessonRecorder::on_completed);
  }

 private:
  Seen seen_in_lesson_;
};

}  // namespace

TEST_F(GameTest, EachLessonShowsItsParts) {
  seed_random(3);
  auto node = spawn("Pupil");
  // The recorder has to live through all lessons, since its tally covers them together.
  node->keep_across_scenes();
  const auto recorder = node->add<LessonRecorder>();
  AutoPlayer::start_playing();
  for (int lesson = 0; lesson < lessons; ++lesson) {
    recorder->start_lesson(lesson);
    // Five minutes at 60 steps a second, so a lesson that hangs fails instead of blocking the run.
    for (int frame = 0; frame < 60 * 300 && !recorder->has_ended; ++frame) {
      const auto& coach = OnboardingNarrationController::instance;
      // The lesson would wait at the coach's dialogue if nobody pressed Continue.
      if (coach && coach->continueButton->active()) coach->ContinueToNextDialogue();
      world.step(RealTime(1s) / 60);
    }
    ASSERT_TRUE(recorder->has_ended) << lesson;
    // Longer than the 3 s of the look that on_completed starts; with less, its result would miss
    // the lesson's column.
    world.run(3500ms);
    recorder->end_lesson();
  }

  // Columns: choice of a ball, flight, hit, result, end of the lesson; then the three bowling or four batting lessons.
  expect_views(
      recorder->views,
      {
          {"### # ### ", "###?# ####", {"mesh Stump0", "mesh Bail1"}},
          {"### . ### ", "????. ####", {"Coach/Face", "Says/Bubble", "Bubble/Words"}},
          {"##? . ### ", "##??. ####", {"MiniField/Rim", "MiniField/Grass", "MiniField/Batter", "MiniField/Mark"}},
          {".#? . ### ", ".#?.. ####", {"mesh Ball2Mesh"}},
          {"... # ### ", "....# ####", {"LevelEndScreen/Head", "LevelEndScreen/Foot", "button Buttons/Continue"}},
          {"... ? ??? ", "....? ????", {"LevelEndScreen/Sky"}},
          // The bowler's task has a box for each ball.
          {"### . ### ", "..... ....", {"Todo/Task/Words", "Words/Text", "Boxes/Box0"}},
          {"##. . ### ", "..... ....", {"mesh BowlersTarget/Landing"}},
          {"??? . .## ", "..... ....", {"Words/BallsLeft", "Boxes/Box1"}},
          {"??? . ..# ", "..... ....", {"Boxes/Box2"}},
          {"??? . ??? ", "..... ....", {"Box0/Tick", "Box1/Tick", "Box2/Tick"}},
          {".?? ? #.. ", "..... ....", {"BowlingHints(Clone)/Ways", "mesh Zones/Yorker"}},
          // The batter has a score, a task, and more help in the lessons about timing and directions.
          {"... . ... ", "####. ####", {"LessonBoard", "LessonBoard/Batsman", "LessonBoard/Bowler", "Board/Score"}},
          {"... . ... ", "####. ####", {"LessonBoard/Batting", "LessonBoard/BowlingSide"}},
          {"... . ... ", "????. ????", {"OverBalls"}},
          {"... . ... ", "####. ####", {"Display/Objective", "Objective/Task", "Objective/BallsLeft", "WicketsLeft"}},
          {"... . ... ", "...?. ????", {"Objective/Tick", "Outcome"}},
          {"... . ... ", "?..?. ????", {"OverChange"}},
          {"... . ... ", "##?.. ####", {"TopShade"}},
          {"... . ... ", "????. #.##", {"Chase/Need", "Chase/Runs", "Chase/Limit"}},
          {"... . ... ", "????. .#..", {"Sixes/Hit", "Sixes/Limit"}},
          {"... . ... ", ".???. .###", {"Scale/Frame", "Scale/Needle", "Scale/Pointer", "Meter/Verdict"}},
          {"... . ... ", "????? .###", {"mesh Sectors/Lines"}},
          {"... . ... ", "????. ..??", {"mesh BounceRing/Picture", "mesh LengthIndicator/Side", "mesh Way/Stretched"}},
          {"... . ... ", "...?. ????", {"Curtain/Strips"}},
      });
  expect_only(recorder->views.cut_off(),
              {"TopShade", "Meter/Verdict", "LevelEndScreen/Head", "Outcome/Runs", "Narration(Clone)"}, " is cut off");
}

}  // namespace game
