#include "game/match/screens/last_ball_outcome.hpp"

#include "game/match/rules/match_context.hpp"

SCENE_FIELDS(LastBallOutcome, picture, four, six)

void LastBallOutcome::name(int runs, double seconds) {
  picture->picture = runs == 6 ? six : four;
  after(seconds, {this, &LastBallOutcome::spring}, replace);
  after(2, {this, &LastBallOutcome::hide}, replace);
}

void LastBallOutcome::hide() {
  cancel_calls(this);
  picture->node().activate(false);
}

void LastBallOutcome::spring() {
  const Ref<Node> banner = &picture->node();
  banner->activate(true);
  banner->local.scale = {0.3f, 0.3f, 1};
  scale_to(banner, 1, 0.25).ease(Ease::out_back);
}

void name_last_ball() {
  const auto& match = the_match();
  const int runs = match.local_result();
  if (!LastBallOutcome::instance || match.practice() || (runs != 4 && runs != 6)) return;
  // First one sees where it came down; after the hit that wins there is less time.
  if (match.target() > 0 && match.score() + runs >= match.target()) LastBallOutcome::instance->name(runs, 0.05);
  else if (match.balls_of_over() >= match.balls_an_over()) LastBallOutcome::instance->name(runs, 0.35);
}
