#include "server/hub/score.hpp"

namespace server {
void Score::count(int outcome) {
  if (ended_) return;
  auto& now = innings_[batting_];
  last_ = outcome;
  if (outcome == wicket) ++now.wickets;
  else now.runs += outcome;
  now.sixes += outcome == 6;
  now.boundaries += outcome == 6 || outcome == 4;
  now.over.push_back(outcome);
  if (++now.balls == balls_an_over) {
    ++now.overs;
    now.balls = 0;
    now.over.clear();
  }
  if (innings_over()) end_innings();
}

void Score::count_last_ball(int outcome) {
  count(possible(outcome) ? outcome : 0);
  end_first_innings();
}
void Score::end_first_innings() {
  if (!batting_) end_innings();
}

bool Score::give_back_wicket() {
  auto& now = innings_[batting_];
  if (ended_ || last_ != wicket || !now.wickets) return false;
  last_ = 0;
  --now.wickets;
  if (!now.over.empty()) now.over.back() = 0;
  return true;
}

bool Score::innings_over() const {
  return now().overs == overs_ || now().wickets == wickets_an_innings || (batting_ && now().runs >= target());
}

void Score::end_innings() {
  last_ = 0;
  if (batting_) ended_ = true;
  else batting_ = 1;
}

bool Score::last_ball_possible() const {
  return (now().overs == overs_ - 1 && now().balls == balls_an_over - 1) || now().wickets == wickets_an_innings - 1;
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
