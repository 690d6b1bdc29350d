// Where a ball tempts the present striker to hit it, and who waits there. A bot always gives in. Whom a ball leads to a
// diver of the right kind is caught when he hits hard; where nobody stands, the same stroke is a boundary.
#pragma once
#include <string>

namespace game {

struct Temptation {
  int soft = 0, hard = 0;  // what such strokes bring there: runs, or a wicket
  int fielder = -1;        // who takes the hard one, by character; if that is a boundary, the soft one
  int misses = 0;          // of ten directions in which he can hit at it
  bool at_stumps = false;  // then a miss is a wicket
  float price() const;     // in runs, as a bowler reckons: a wicket is worth some
  float trouble() const;   // of equally dear places the better one gives him more of it; bots have none

  bool worse_than(const Temptation& other) const { return price() - other.price() >= 1; }
  bool as_good_as(const Temptation& best) const { return !worse_than(best) && trouble() >= best.trouble() - 1.5f; }
};
Temptation temptation_of(const std::string& delivery);

}  // namespace game
