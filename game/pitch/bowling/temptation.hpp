// Where a ball tempts the present striker to hit it, and who waits there. A bot always gives in. Whom a ball leads to a
// diver of the right kind is caught when he hits hard; where nobody stands, the same stroke is a boundary.
#pragma once
#include <string>

namespace game {

struct Temptation {
  int soft = 0, hard = 0;  // what such strokes bring there: runs, or a wicket
  int fielder = -1;        // who takes the hard one, by character; if that is a boundary, the soft one
  int misses = 0;          // of ten directions, those that are wrong for it
  int bowls = 0;           // of these, those in which its edge flies onto his stumps
  float price() const;     // in runs, as a bowler reckons: a wicket is worth some
  int trouble() const { return misses + bowls; }

  bool worse_than(const Temptation& other) const { return price() - other.price() >= 1; }
  bool better_than(const Temptation& other) const {  // or as dear, and he has more trouble with it
    return other.worse_than(*this) || (!worse_than(other) && trouble() > other.trouble());
  }
  bool as_good_as(const Temptation& best) const { return !worse_than(best) && trouble() >= best.trouble() - 3; }
};
Temptation temptation_of(const std::string& delivery);

}  // namespace game
