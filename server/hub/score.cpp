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
  if (++now.balls == limits_.balls_per_over) {
    ++now.overs;
    now.balls = 0;
    now.over.clear();
  }
  const bool is_over = batting_side_ ? records::is_chase_over(now, innings_[0].runs, limits_) : now.is_over(limits_);
  if (is_over) end_innings();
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

void Score::end_innings() {
  if (batting_side_) has_ended_ = true;
  else batting_side_ = 1;
}

bool Score::may_be_last_ball() const {
  records::InningsScore next = current_innings();
  ++next.balls;
  ++next.wickets;
  return next.is_over(limits_);
}

Score::Result Score::result() const {
  const auto& [first, second] = innings_;
  const records::Victory victory = records::victory({first.runs, first.sixes, first.boundaries, second.wickets},
                                                    {second.runs, second.sixes, second.boundaries, first.wickets});
  return {victory.side, first.runs == second.runs};
}

}  // namespace server
