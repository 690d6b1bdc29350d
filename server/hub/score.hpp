// The score of a match, computed from the outcomes of its balls. Side 0 bats first, side 1 second.
#pragma once
#include <array>
#include <vector>

#include "records/match/messages.hpp"
#include "records/turns.hpp"

namespace server {

constexpr int balls_an_over = 6, wickets_an_innings = 7;
using records::wicket;

class Score {
 public:
  explicit Score(int overs = 3) : overs_(overs) {}

  struct Innings {
    int overs = 0, balls = 0;  // completed overs, and balls of the present one
    int runs = 0, wickets = 0, sixes = 0, boundaries = 0;
    std::vector<int> over;  // outcomes of the present over
  };
  struct Result {
    int side = 0;
    bool tie_break = false;
  };

  static bool possible(int outcome) { return records::Outcome::possible(outcome); }
  void count(int outcome);
  void count_last_ball(int outcome);  // ends the first innings, as the phones have already done
  void end_first_innings();
  bool give_back_wicket();  // takes back the last ball's wicket after a review; false if it took none in this innings

  int batting() const { return batting_; }
  const Innings& now() const { return innings_[batting_]; }
  const Innings& first() const { return innings_[0]; }
  int target() const { return batting_ ? innings_[0].runs + 1 : -1; }
  bool last_ball_possible() const;  // whether one more ball can end the innings
  bool ended() const { return ended_; }
  Result result() const;

 private:
  bool innings_over() const;
  void end_innings();
  int overs_, batting_ = 0;
  std::array<Innings, 2> innings_;
  bool ended_ = false;
  int last_ = 0;  // outcome of the last ball
};

}  // namespace server
