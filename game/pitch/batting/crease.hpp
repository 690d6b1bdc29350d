// Converts a swipe to a sector, and a step across the crease to another contact line. In a right-hander's frame.
#pragma once
#include "engine/engine.hpp"

namespace game {

// The bearing of a swipe: degrees clockwise from straight up the screen, 0 to 360.
float swipe_bearing(Vector2 offset);
float sector_of_swipe(int bearing);  // 0 to 9.5 in halves; 0 is behind the batter, 5 straight at the bowler

// The batter's position in the crease is 0 (the stance) to 3 (furthest across). At position p, a ball on line L is met
// on line L + p. Lines above 6 are out of reach.
constexpr int crease_positions = 4;
int contact_line_from(int position, int line);
float crease_x(int position, bool right_handed);  // x of the batter's figure

}  // namespace game
