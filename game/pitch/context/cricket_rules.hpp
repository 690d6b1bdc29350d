// The laws of this game's cricket, for whoever plays it: each is a function of what it is given.
#pragma once
#include "records/turns.hpp"

namespace game {

struct Limits {
  int overs = 3, wickets = 7, balls_an_over = 6;
};

struct InningsScore {
  int runs = 0, wickets = 0;
  int overs = 0;  // completed
  int balls = 0;  // bowled since then
  int balls_in_all(const Limits& limits) const { return overs * limits.balls_an_over + balls; }
};

struct BallEnds {  // what a ball has ended, besides itself
  bool over = false, all_overs = false, all_out = false;
  bool last_of_innings() const { return all_overs || all_out; }
};
BallEnds what_ended(const InningsScore& after_the_ball, const Limits& limits);

// A chase that can't even end level any more.
constexpr bool chase_is_lost(int runs_required, int balls_left) { return runs_required > 6 * balls_left + 1; }

using records::changes_ends;
// What odd runs leave to the over's end. Who comes in after a wicket goes to the other end by himself.
bool changes_ends_at_over(int last_result, bool took_wicket);

}  // namespace game
