/*
 * Turns a swipe into the text key of a delivery. The swipe is first mirrored if it goes to a
 * left-hander, then its distance is graded into a length, and that length helps to pick the table
 * row by which the angle is graded into a line. So the length must be known before the line.
 */
#include "game/bowling/swipe_aim.hpp"

#include <algorithm>
#include <array>

#include "game/bowling/delivery_type.hpp"
#include "game/core/table.hpp"

namespace {
struct LineRow {
  int direction = 0;
  bool spin = false;
  int length = 0;
  std::array<int, 5> angles{};
  TABLE_ROW(direction, spin, length, angles)
};
}  // namespace

int swipe_length(int distance, int reference_length, bool spinner) {
  // Whole percent, rounded down: 119 of 200 gives 59, which is still code 1, not 7. A zero or
  // negative input counts as 0 percent.
  const int percent = distance > 0 && reference_length > 0 ? distance * 100 / reference_length : 0;
  if (percent > 59) return 7;
  if (percent > 49) return 1;
  // A spinner never gets 5: at 10 percent he gets 3, the others 5.
  return percent > 29 || spinner ? 3 : 5;
}

int swipe_line(int angle, SwipeType side, int length, int delivery_type, bool spinner) {
  static const auto rows = read_table<LineRow>("swipe_lines");
  const int movement = DeliveryType::movement(delivery_type), direction = movement < 0 ? 0 : movement == 0 ? 1 : 2;
  const auto row = std::ranges::find_if(
      rows, [&](auto& r) { return r.direction == direction && r.spin == spinner && r.length == length; });
  if (row == rows.end()) throw KeyNotFound("no swipe lines for length " + std::to_string(length));
  const int turned = side == SwipeType::LeftSide ? -angle : angle;
  // Each bound reached adds one, so five bounds give 1 to 6. With bounds -20, -10, 0, 10, 20 a
  // turned angle of 5 reaches three and gives 4.
  return 1 + int(std::ranges::count_if(row->angles, [&](int bound) { return turned >= bound; }));
}

std::string swipe_key(int delivery_type, int distance, int reference_length, int angle, SwipeType side,
                      const SwipingBowler& bowler) {
  int release_point = bowler.release_point;
  // Release points 1 and 2 change places (3 - 1 = 2). With other values the side stays as it is
  // too.
  if (!bowler.to_right_hander && (release_point == 1 || release_point == 2)) {
    release_point = 3 - release_point;
    side = side == SwipeType::LeftSide ? SwipeType::RightSide : SwipeType::LeftSide;
  }
  const int length = swipe_length(distance, reference_length, bowler.spins);
  return std::to_string(delivery_type) + "_" + std::to_string(release_point) + "_" +
         std::to_string(swipe_line(angle, side, length, delivery_type, bowler.spins)) + std::to_string(length);
}
