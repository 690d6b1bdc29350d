// The length of a ball, as a code in keys and tables.
#pragma once
#include <array>

namespace game {

struct BallLength {
  enum : int { at_the_feet = 7, full = 1, good = 3, short_ball = 5 };
  static constexpr std::array<int, 4> all{at_the_feet, full, good, short_ball};  // from full to short
};

}  // namespace game
