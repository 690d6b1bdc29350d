// The score of a match, computed from the outcomes of its balls. Side 0 bats first, side 1 second.
#pragma once
#include <array>
#include <vector>

#include "records/cricket_rules.hpp"
#include "records/match/messages.hpp"

namespace server {

using records::wicket;

class Score {
 public:
  explicit Score(int overs = 3) : limits_{overs} {}

  struct Innings : records::InningsScore {
    int sixes = 0, boundaries = 0;
    std::vector<int> over;  // outcomes of the present over
  };
  struct Result {
    int side = 0;
    bool tie_break = false;
  };

  static bool is_possible(int outcome) { return records::Outcome::is_possible(outcome); }
  void add_outcome(int outcome);
  void end_first_innings();  // unless it is over already
  bool undo_wicket();        // takes back the last ball's wicket after a review; false if it took none in this innings

  int batting_side() const { return batting_side_; }
  const Innings& current_innings() const { return innings_[batting_side_]; }
  const Innings& first_innings() const { return innings_[0]; }
  int target() const { return batting_side_ ? innings_[0].runs + 1 : -1; }
  bool may_be_last_ball() const;  // whether one more ball can end the innings
  bool has_ended() const { return has_ended_; }
  Result result() const;

 private:
  void end_innings();
  records::Limits limits_;
  int batting_side_ = 0;
  std::array<Innings, 2> innings_;
  bool has_ended_ = false;
  int last_outcome_ = 0;
};

}  // namespace server
