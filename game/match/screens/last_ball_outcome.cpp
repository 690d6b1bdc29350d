#include "game/match/screens/last_ball_outcome.hpp"

#include "game/match/rules/match_context.hpp"

SCENE_FIELDS(LastBallOutcome, picture, four, six)

void LastBallOutcome::name(int runs) {
  picture->picture = runs == 6 ? six : four;
  after(0.5, {this, &LastBallOutcome::spring}, replace);  // first one sees where it came down
  after(2, {this, &LastBallOutcome::hide}, replace);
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
  const bool wins = match.target() > 0 && match.score() + runs >= match.target();
  if (wins || match.balls_of_over() >= match.balls_an_over()) LastBallOutcome::instance->name(runs);
}
