#include "game/pitch/batting/run_between_wickets.hpp"

#include "game/core/people/fatigue_costs.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/ball/struck_clips.hpp"
#include "game/pitch/board/ball_mood.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/earned_runs.hpp"

namespace game {

SCENE_FIELDS(RunBetweenWickets, anim, animBat)

void RunBetweenWickets::prepare(int batter, int runs, Vector3 start, Vector3 end) {
  stop();
  batter_ = batter;
  runs_ = runs;
  start_ = start;
  end_ = end;
  leg_seconds_ = the_match().run_leg_seconds(runs);
  energySpent = energy_cost_of_runs(runs);
}

void RunBetweenWickets::stop() {
  runningTween.kill();
  cancel_calls(this);
  runs_ = runCount = 0;
}

void RunBetweenWickets::on_enter(const StateInfo& state) {
  if (state.name == "RunStart") ActiveRunning();
  if (state.name == "TurnBack") after(0.2, {this, &RunBetweenWickets::PlayRunContinueAnimation});
}

void RunBetweenWickets::on_exit(const StateInfo& state) {
  if (state.name != "TurnBack" || runCount == runs_) return;
  node().local.scale.z = runCount % 2 ? -1.f : 1.f;  // faces the other end
  ActiveRunning();
}

void RunBetweenWickets::ActiveRunning() {
  if (runCount == runs_) return;  // this ball has brought no run
  runDuration = leg_seconds_.at(std::size_t(runCount));
  runDirection = runCount % 2 ? start_ : end_;
  ++runCount;
  const auto plan = [&](float moment, void (RunBetweenWickets::*call)()) {
    after(std::max(0.f, moment), {this, call});
  };
  if (runs_ == 1) plan(runDuration / 2 - 0.33f, &RunBetweenWickets::pass_partner);
  if (runCount == 2 && is_near_collision(runs_, Ball3AnimManager::Instance->run_variant))
    plan(runDuration / 2 - 0.5f, &RunBetweenWickets::pass_partner);
  plan(runDuration - 0.5f, &RunBetweenWickets::reach_crease);
  if (runCount == runs_) plan(runDuration - 0.15f, &RunBetweenWickets::PlayRunCompleteAnimation);
  else plan(runDuration - 0.35f, &RunBetweenWickets::PlayGroundStopAnimation);
  runningTween = move_to(&node(), runDirection, runDuration, Axes(x_axis | z_axis))
                     .ease(Ease::linear)
                     .then({this, &RunBetweenWickets::OnRunComplete});
}

// In a single the batters greet each other. In a longer run they notice each other too late, and swerve.
void RunBetweenWickets::pass_partner() {
  if (runs_ == 1) return play("RunPast");
  const Vector3 between_them{0, 0, node().position().z};
  play(node().matrix().inverse().point(between_them).x > 0 ? "SwerveRight" : "SwerveLeft");
}

// The camera watches the crease at which the striker's last leg ends.
void RunBetweenWickets::reach_crease() {
  const bool last = runCount == runs_;
  if (last) play("RunHome");
  const bool at_bowlers_end = runDirection.z > (start_.z + end_.z) / 2;
  if (at_bowlers_end != (runs_ % 2 == 1)) return;
  if (last && runs_ > 1) show_mood(true, weak_reaction);
  const bool dives = last && is_thrown_at_stumps(runs_, Ball3AnimManager::Instance->run_variant);
  show_run(last ? 0 : runCount, {node().position().x, 0, runDirection.z}, dives);  // 0: the banner shows the total
}

void RunBetweenWickets::PlayRunCompleteAnimation() {
  play("RunCompleted");
  PlayerFatigueManager::record_energy_spent(!the_match().player_bowls(), batter_, energySpent);
}

void RunBetweenWickets::OnRunComplete() {
  if (runCount == runs_) home();
}

// Body and bat always play the same state.
void RunBetweenWickets::play(std::string_view trigger) {
  for (const auto& animator : {anim, animBat}) {
    animator->speed = 1;
    animator->trigger(trigger);
  }
}

}  // namespace game
