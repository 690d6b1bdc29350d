// What players see and hear at each moment of a ball and after each result. The balls of whole matches are counted, and
// compared with tables of what is always there and what never is.
#include "engine/animation/animator.hpp"
#include "engine/audio/audio.hpp"
#include "game/core/event_bus.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "tests/game/app/view_table.hpp"
#include "tests/game/app/whole_match/whole_match.hpp"

namespace game {

namespace {

bool is_innings_decided() {
  const auto& match = the_match();
  return match.last_ball() || (match.innings() == 1 && match.runs_required() <= 0);
}

struct ViewRecorder : InningsGameState {
  enum Moment { choice, run_up, flight, hit, runs, miss, out, last_of_over, moment_count };
  Tally views{moment_count};

  void see_after(float delay, Moment moment) {
    if (!the_match().practice()) start(see(delay, moment));
  }
  Routine see(float delay, Moment moment) {
    co_await seconds(delay);
    if (moment == hit && (!the_match().shot().connects || the_match().result_to_show() == wicket)) co_return;
    VisibleElements visible;
    visible.run();
    visible.add_meshes();
    views.add(the_match().player_bats(), moment, visible.seen);
  }
  void on_both_ready() { see_after(0.7f, choice); }
  void on_contact() { see_after(0.4f, hit); }
  void OnShotBeingSelected() override { see_after(0.25f, flight); }
  void OnUpdatingScores() override {
    if (is_innings_decided()) return;
    const auto& match = the_match();
    if (match.balls_of_over() == 6) see_after(1, last_of_over);
    else see_after(0.3f, match.result_to_show() == wicket ? out : match.shot().connects ? runs : miss);
  }
  void update() override {
    const auto bowler = find_any<BowlerController2>();
    const bool is_running = bowler && bowler->animBowler->is_in("Runup");
    if (!std::exchange(was_running_, is_running) && is_running) see_after(1.2f, run_up);
  }
  void enabled() override {
    InningsGameState::enabled();
    PalvEventHandler::while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &ViewRecorder::on_both_ready}, 100);
    PalvEventHandler::while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &ViewRecorder::on_contact}, 100);
  }

 private:
  bool was_running_ = false;
};

// Records the clips that the figures play, and all sounds, from the choice of a ball until the next one.
struct ReactionRecorder : InningsGameState {
  enum Result { miss, no_run, single, more_runs, four, six, out, result_count };
  Tally reactions{result_count};

  void on_both_ready() {
    if (is_recording_ && result_) reactions.add(the_match().player_bats(), *result_, seen_);
    seen_.clear();
    result_.reset();
    is_recording_ = !the_match().practice();
    sound_count_ = audio::played_sounds().size();
  }
  void OnUpdatingScores() override {
    const auto& match = the_match();
    const int runs = match.result_to_show();
    result_ = runs == wicket ? out
              : runs == 6    ? six
              : runs == 4    ? four
              : runs > 1     ? more_runs
              : runs == 1    ? single
                             : (match.shot().connects ? no_run : miss);
    is_recording_ &= !is_innings_decided();
  }
  void see(const std::string& who, const Animator& figure) {
    if (figure.clip()) seen_[who + without_number(figure.clip()->name)];
  }
  static std::string without_number(std::string name) {  // of the variant
    while (!name.empty() && (std::isdigit(name.back()) || name.back() == ' ')) name.pop_back();
    return name;
  }
  void update() override {
    const auto& striker = BatsmanController2::instance;
    const auto bowler = find_any<BowlerController2>();
    if (!is_recording_ || !striker || !bowler) return;
    for (; sound_count_ < audio::played_sounds().size(); ++sound_count_)
      seen_["sound " + without_number(audio::played_sounds()[sound_count_].sound)];
    see("striker ", *striker->anim);
    see("partner ", *NonStrikerController::instance->anim);
    see("keeper ", *Wicketkeeper_C::instance->anim);
    see("bowler ", *bowler->animBowler);
    for (auto& fielder : FieldingManagerNew_M::instance->fielders)
      if (fielder->fielderType != FielderType::KEEPER && fielder->fielderType != FielderType::BOWLER)
        see("fielder ", *fielder->fielderAnimation->anim);
  }
  void enabled() override {
    InningsGameState::enabled();
    PalvEventHandler::while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &ReactionRecorder::on_both_ready}, 100);
  }

 private:
  Seen seen_;
  std::optional<Result> result_;
  bool is_recording_ = false;
  std::size_t sound_count_ = 0;
};

}  // namespace

TEST_F(WholeMatch, EachMomentOfABallHasItsView) {
  AutoPlayer::start_playing(AutoPlayer::BattingMode::two_of_three);
  const auto recorder = scorer->node().add<ViewRecorder>();
  for (const char* kind : {"offline", "offline first=bowl"}) play(kind);

  // Columns: choice of a ball, run-up, flight, hit; then the result: runs, miss, wicket, last ball of the over. A name
  // is a part of a path, and includes what is below it, unless that is listed too.
  const std::vector<Expectation> views{
      {"########", "########", {"Display/Back", "Back/Cross", "button Display/Back", "Display/ScoreBoard"}},
      {"########", "########", {"ScoreBoard/Score", "Batting", "BowlingSide", "ScoreBoard/Bats", "ScoreBoard/Bowls"}},
      {"########", "########", {"Display/Bottom", "Batsman/Icon", "Batsman/Name", "Bowler/Icon", "Bowler/Name"}},
      {"########", "########", {"Timer/Behind", "Timer/Track", "Timer/Fill", "Cards/Large/Plate", "button Drawn0"}},
      {"########", "########", {"mesh Stump0", "mesh Bail1", "mesh Non-striker/Bat"}},
      {"????????", "????????", {"ScoreBoard/First", "ScoreBoard/Second", "Bottom/Balls", "Pace/Finish"}},
      // The bowler chooses a ball, and then sees where it will land.
      {"#.......", "........", {"Plan/Disc", "Plan/Face", "Plan/Advice", "Advice/Text", "mesh Spots/Tile"}},
      {".##.....", "........", {"mesh BowlersTarget/Landing"}},
      // The batter waits for it, and then sees where and when to swipe.
      {"........", "##......", {"OpponentInput/Loader"}},
      {"........", "###.....", {"Display/OpponentInput", "OpponentInput/Text", "TopShade"}},
      {"........", ".#......", {"Suspense/Ball", "Suspense/ClosingRing"}},
      {"........", "..#.....", {"OpponentInput/Received", "Scale/Frame"}},
      {"........", "..?.....", {"Scale/Needle", "Scale/Pointer"}},
      {"........", "..##....", {"mesh BounceRing/Picture"}},
      {"........", "..?#??..", {"TimingFeedback/Plate", "TimingFeedback/Bat", "TimingFeedback/Ball", "FeedbackText"}},
      {"........", "..?#....", {"Meter/Verdict"}},
      {"........", "...?....", {"TimingFeedback/Aim"}},
      // Both see the players' names, the field, the ball and its result.
      {".#......", ".#......", {"Name plate(Clone)/Plate", "Plate/Flag", "Plate/Name", "Second pin"}},
      {"###..#.?", "###..#.?", {"MiniField/Rim", "MiniField/Grass", "MiniField/Batter", "MiniField/Mark"}},
      {"####?..?", "####?..?", {"BallsLeft/Caption", "BallsLeft/List"}},
      {"?#......", "?#......", {"mesh BallInHand"}},
      {"..#.....", "..#.....", {"mesh Ball2Mesh"}},
      {"...#??.?", "...#??.?", {"mesh Ball3"}},
      {"...#....", "...#....", {"mesh Light/Hands", "mesh Medium/Hands", "mesh Dark/Hands"}},
      {"....##..", "....##..", {"Outcome/Runs"}},
      {"......#.", "......#.", {"Outcome/Out"}},
      {"??..??#?", "??..??#?", {"Display/HowOut"}},
      {"....?##?", "....?##?", {"BatterHead/Face", "BatterHead/Feeling", "BowlerHead/Face", "BowlerHead/Feeling"}},
      {"....?##?", "....?##?", {"BatterHead/Disc", "BowlerHead/Disc"}},
      {"....???.", "....???.", {"Pace/CanSkip"}},
      {"?...###.", "?...###.", {"Curtain/Strips"}},
      {"?.......", "?.......", {"BallOntoPitch"}},
      {".......#", ".......#", {"OverRole/Role"}},
      {".......?", ".......?", {"OverChange/Stripes"}},
  };
  expect_views(recorder->views, views);
  expect_only(recorder->views.moved(),
              {"OpponentInput/Loader", "Scale/Needle", "Scale/Pointer", "TimingFeedback", "Meter/Verdict", "Plan/",
               "HowOut", "Heads/", "Outcome/", "OverChange/Stripes", "BallOntoPitch"},
              " has moved since an earlier ball");
  expect_only(recorder->views.cut_off(), {"TopShade", "Meter/Verdict", "OverChange/Stripes"}, " is cut off");
}

TEST_F(WholeMatch, EachResultHasItsReactions) {
  AutoPlayer::start_playing(AutoPlayer::BattingMode::two_of_three);
  const auto recorder = scorer->node().add<ReactionRecorder>();
  for (const char* kind : {"offline", "offline first=bowl", "offline"}) play(kind);

  // Columns: miss, no run, a single, two or three runs, four, six, wicket.
  const Expectation reactions[]{
      {"#######", "#######", {"striker lifts his bat", "partner back up", "keeper stance", "fielder stance"}},
      {"#######", "#######", {"sound onBowlingStart", "sound runUpBeat"}},
      {"#######", ".......", {"sound ballAim", "sound aimSet"}},
      {"#......", "#......", {"fielder so near", "bowler dejected"}},
      {".######", ".######", {"fielder clap"}},
      {".#####?", ".#####?", {"sound hitFromNear"}},
      {".######", ".#####?", {"sound crowdOnRuns"}},
      {".#.....", ".#.....", {"striker no run"}},
      {".###..#", ".###..?", {"sound ball3EndSound"}},
      {"..##...", "..####.", {"sound runs_"}},
      {"..##...", "..##...", {"striker run start", "striker run", "partner run start", "partner run"}},
      {"..##...", "..##...", {"partner run home", "partner run completed", "partner made it"}},
      {"..#....", "..#....", {"striker run past", "partner run past"}},
      {"...#...", "...#...", {"striker ground stop", "striker turn back", "partner ground stop", "partner turn back"}},
      {"....##.", "....##.", {"striker revels"}},
      {".....?.", ".....#.", {"sound airHonk"}},
      {"#...###", "#.....#", {"sound ballMiss"}},
      {"......#", "....##?", {"sound crowdReactOn"}},
      {"......#", "......#", {"sound outSlam", "striker leaves"}},
      {"......?", "......?", {"striker out", "bowler celebration", "keeper celebration", "sound forcedOutSounds_"}},
      {"?......", "?......", {"bowler laughs", "keeper laughs", "sound laughter", "sound kitBagFall"}},
  };
  for (auto& reaction : reactions)
    for (auto& name : reaction.names) recorder->reactions.expect(name, reaction);
}

}  // namespace game
