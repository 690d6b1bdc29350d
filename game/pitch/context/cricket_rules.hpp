// The game's rules of cricket, as pure functions.
#pragma once
#include "records/turns.hpp"

namespace game {

struct Limits {
  int overs = 3, wickets = 7, balls_an_over = 6;
};

struct InningsScore {
  int runs = 0, wickets = 0;
  int overs = 0;  // completed
  int balls = 0;  // bowled in the present over
  int balls_in_all(const Limits& limits) const { return overs * limits.balls_an_over + balls; }
};

struct BallEnds {  // what else ended with a ball
  bool over = false, all_overs = false, all_out = false;
  bool last_of_innings() const { return all_overs || all_out; }
};
BallEnds what_ended(const InningsScore& after_the_ball, const Limits& limits);

// True if the chasing side can't even reach a tie any more.
constexpr bool chase_is_lost(int runs_required, int balls_left) { return runs_required > 6 * balls_left + 1; }

using records::changes_ends;
// Whether the batters must swap at the end of an over. After odd runs they already have; after a wicket the new batter
// comes in at the other end.
bool changes_ends_at_over(int last_result, bool took_wicket);

}  // namespace game
