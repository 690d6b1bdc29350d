// From a finger to a sector, and from a step across the crease to another contact line. A right-hander's frame.
#pragma once
#include "engine/engine.hpp"

namespace game {

// The bearing of a swipe: degrees clockwise from straight up the screen, 0 to 360.
float swipe_bearing(Vector2 offset);
float sector_of_swipe(int bearing);  // 0 to 9.5 in halves; 0 is behind the batsman, 5 straight at the bowler
float middle_of_sector(float half);  // its bearing

// Where the batsman stands is a position 0 to 3: 0 is his stance, 3 the farthest across. He meets a ball of line L on
// line L + position, and lines past 6 are out of his reach.
constexpr int crease_positions = 4;
int contact_line_from(int position, int line);
float crease_x(int position, bool right_handed);  // of his figure

}  // namespace game
