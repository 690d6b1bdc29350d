#include "server/hub/scorebook.hpp"

#include <algorithm>
#include <utility>

namespace server {

Scorebook::Scorebook(int overs, const Ball& last_ball) : score_(overs), ball_(last_ball) {
  for (auto& ball : ball_.Played) {
    if (ball.Innings > score_.batting_side()) score_.end_first_innings();
    score_.add_outcome(ball.DeliveryResult);
  }
}

Scorebook::Ball Scorebook::begin_ball(const Side& batting, const Side& bowling) {
  const bool wicket_undone =
      !batting.is_bot && batting.ready.IsReviewUsed && !batting.names_last_players && score_.undo_wicket();
  if (wicket_undone) ball_.Played.back().DeliveryResult = 0;

  const auto last = std::exchange(ball_, ball());
  if (ball_.TargetScore != last.TargetScore) ball_.Batted.clear();
  const auto [striker, partner] = batters(batting, last);
  ball_.BatsManIndex = striker;
  ball_.NonStrikerIndex = partner;
  ball_.BowlerIndex = bowler(bowling, last);
  for (const int batter : {striker, partner})
    if (!std::ranges::count(ball_.Batted, batter)) ball_.Batted.push_back(batter);
  std::ranges::sort(ball_.Batted);
  last_outcome_.reset();

  auto announced = ball_;
  announced.IsReviewUsed = wicket_undone;  // a client that gets the record later has no time to show the review
  return announced;
}

// A restarted client has forgotten who plays and who is out. In the second innings it still names the players of the
// first.
Scorebook::Batters Scorebook::batters(const Side& batting, const Ball& last) const {
  const Batters named{batting.ready.BatsManIndex, batting.ready.NonStrikerIndex};
  const auto next_batter = [&](int default_batter) {
    const auto has_batted = [this](int character) { return std::ranges::count(ball_.Batted, character) > 0; };
    return records::next_player(batting.order, has_batted, default_batter);
  };
  if (!batting.names_last_players)
    // A phone chooses a bot's new batter by the same rule, but only names them after their first ball.
    return batting.is_bot && last_outcome_ == wicket ? Batters{next_batter(named.striker), named.partner} : named;
  if (ball_.TargetScore != last.TargetScore)
    return batting.order.size() > 1 ? Batters{batting.order[0], batting.order[1]} : named;
  const int striker = last_outcome_ == wicket ? next_batter(last.BatsManIndex) : last.BatsManIndex;
  const bool changes_ends = records::changes_ends(last_outcome_.value_or(0), ball_.Over != last.Over);
  return changes_ends ? Batters{last.NonStrikerIndex, striker} : Batters{striker, last.NonStrikerIndex};
}

int Scorebook::bowler(const Side& bowling, const Ball& last) const {
  if (!bowling.names_last_players) return bowling.ready.BowlerIndex;
  if (ball_.TargetScore == last.TargetScore && ball_.Over == last.Over) return last.BowlerIndex;
  const auto has_bowled = [this](int character) {
    return std::ranges::any_of(ball_.Played, [&](auto& ball) {
      return ball.Innings == score_.batting_side() && ball.BowlerIndex == character;
    });
  };
  return records::next_player(records::bowling_order(bowling.order, bowling.keeper), has_bowled,
                              bowling.ready.BowlerIndex);
}

void Scorebook::add_outcome(int outcome) {
  ball_.Played.push_back({score_.batting_side(), ball_.BatsManIndex, ball_.BowlerIndex, outcome});
  score_.add_outcome(outcome);
}

void Scorebook::end_ball(int outcome) {
  add_outcome(outcome);
  last_outcome_ = outcome;
}

void Scorebook::end_first_innings(int missed_outcome) {
  add_outcome(missed_outcome);
  score_.end_first_innings();
}

Scorebook::Ball Scorebook::ball() const {
  auto ball = ball_;
  const auto& innings = score_.current_innings();
  ball.Over = innings.overs;
  ball.CurrentBallsCompleted = innings.balls;
  ball.CurrentScore = innings.runs;
  ball.Wickets = innings.wickets;
  ball.TargetScore = score_.target();
  ball.deliveryOutcomeListOfAOver.assign(innings.over.begin(), innings.over.end());
  ball.FirstInningsWickets = score_.batting_side() ? score_.first_innings().wickets : 0;
  return ball;
}

}  // namespace server
