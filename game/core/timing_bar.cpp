#include "game/core/timing_bar.hpp"

#include <string>

#include "game/core/table.hpp"

namespace game {

namespace {
struct WindowRow {
  int level = 0;
  TimingBar pace{}, spin{};
  TABLE_ROW(level, pace, spin)
};
}  // namespace

const TimingBar& timing_bar(int level, bool spin) {
  static const auto bars = [] {
    std::array<std::array<TimingBar, 2>, 8> bars{};
    for (auto& row : read_table<WindowRow>("timing_windows"))
      if (row.level >= 0 && row.level < 8) bars[row.level] = {row.pace, row.spin};
    return bars;
  }();
  if (level < 0 || level > super_shot_level)
    throw BadArgument("level", "There is no timing level " + std::to_string(level));
  return bars[level][spin];
}

}  // namespace game
