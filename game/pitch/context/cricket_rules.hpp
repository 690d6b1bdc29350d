// The game's rules of cricket, as pure functions.
#pragma once
#include "records/turns.hpp"

namespace game {

struct Limits {
  int overs = 3, wickets = 7, balls_per_over = 6;
};

struct InningsScore {
  int runs = 0, wickets = 0;
  int overs = 0;  // completed
  int balls = 0;  // bowled in the present over
  int total_balls(const Limits& limits) const { return overs * limits.balls_per_over + balls; }
};

struct EndedByBall {  // the periods that ended with a ball
  bool over_complete = false, all_overs_complete = false, all_out = false;
  bool is_innings_over() const { return all_overs_complete || all_out; }
};
EndedByBall ended_by_ball(const InningsScore& score_after_ball, const Limits& limits);

// True if the chasing side can't even reach a tie any more.
constexpr bool is_chase_lost(int runs_required, int balls_left) { return runs_required > 6 * balls_left + 1; }

using records::changes_ends;
// Whether the batters must swap at the end of an over. After odd runs they already have; after a wicket the new batter
// comes in at the other end.
bool changes_ends_at_over(int last_result, bool took_wicket);

}  // namespace game
