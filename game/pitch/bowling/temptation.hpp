// Where a ball tempts the present striker to hit it, and which fielder waits there. A bot always hits there. If a
// fielder with the right dive stands there, a hard hit is caught; if nobody does, the same hit is a boundary.
//
// A person may hit in any direction that is right for the ball, and sometimes swipes in a wrong one. So against a
// person, the price of a ball counts all directions, and the fielder is the one who best guards any of the right ones.
#pragma once
#include <optional>
#include <string>

namespace game {

struct Temptation {
  int soft_result = 0, hard_result = 0;  // results of such hits: runs, or a wicket
  int fielder = -1;                // who takes the hard hit, by character; if it is a boundary, who takes the soft one
  int wrong_direction_count = 0;   // number of the ten directions that are wrong for this ball
  int bowled_direction_count = 0;  // number of those in which the edge hits the stumps
  std::optional<float> price_to_person;
  float expected_cost() const;  // expected cost of four balls in runs; a wicket counts as negative runs
  int difficulty() const { return wrong_direction_count + bowled_direction_count; }

  bool worse_than(const Temptation& other) const { return expected_cost() - other.expected_cost() >= 1; }
  bool better_than(const Temptation& other) const {  // cheaper, or equally cheap and harder to hit
    return other.worse_than(*this) || (!worse_than(other) && difficulty() > other.difficulty());
  }
  bool as_good_as(const Temptation& best) const { return !worse_than(best) && difficulty() >= best.difficulty() - 3; }
};
Temptation temptation_of(const std::string& delivery);

}  // namespace game
