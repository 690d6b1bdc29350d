// The bar that judges a batter's timing, with the widths of its five windows at each level.
#pragma once
#include <array>

namespace game {

// The ends of the windows too early, good, perfect, ok and too late, as shares of the bar.
using TimingBar = std::array<float, 5>;
const TimingBar& timing_bar(int level, bool spin);  // levels 0 to 7; BadArgument for others

constexpr int best_timing_level = 6, super_shot_level = 7;

}  // namespace game
