#include "server/hub/score.hpp"

namespace server {
void Score::add_outcome(int outcome) {
  if (has_ended_) return;
  auto& now = innings_[batting_side_];
  last_outcome_ = outcome;
  if (outcome == wicket) ++now.wickets;
  else now.runs += outcome;
  now.sixes += outcome == 6;
  now.boundaries += outcome == 6 || outcome == 4;
  now.over.push_back(outcome);
  if (++now.balls == balls_per_over) {
    ++now.overs;
    now.balls = 0;
    now.over.clear();
  }
  if (is_innings_over()) end_innings();
}

void Score::end_first_innings() {
  if (!batting_side_) end_innings();
}

bool Score::undo_wicket() {
  auto& now = innings_[batting_side_];
  if (has_ended_ || last_outcome_ != wicket || !now.wickets) return false;
  last_outcome_ = 0;
  --now.wickets;
  if (!now.over.empty()) now.over.back() = 0;
  return true;
}

bool Score::is_innings_over() const {
  return current_innings().overs == overs_ || current_innings().wickets == wickets_per_innings ||
         (batting_side_ && current_innings().runs >= target());
}

void Score::end_innings() {
  if (batting_side_) has_ended_ = true;
  else batting_side_ = 1;
}

bool Score::may_be_last_ball() const {
  return (current_innings().overs == overs_ - 1 && current_innings().balls == balls_per_over - 1) ||
         current_innings().wickets == wickets_per_innings - 1;
}

// On equal runs sixes decide, then boundaries, then wickets taken, then the side that batted first.
Score::Result Score::result() const {
  auto& [first, second] = innings_;
  if (first.runs != second.runs) return {second.runs > first.runs, false};
  if (first.sixes != second.sixes) return {second.sixes > first.sixes, true};
  if (first.boundaries != second.boundaries) return {second.boundaries > first.boundaries, true};
  return {first.wickets > second.wickets, true};
}

}  // namespace server
