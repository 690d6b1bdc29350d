// What a bowler's swipe stands for: a length by how far it goes, a line by its angle.
#pragma once
#include <string>

enum class SwipeType { RightSide, LeftSide };

struct SwipingBowler {
  int release_point = 1;
  bool spins = false, to_right_hander = true;
};

int swipe_length(int distance, int reference_length, bool spinner);  // code 7, 1, 3 or 5, from full to short
int swipe_line(int angle, SwipeType side, int length, int delivery_type, bool spinner);  // code 1 to 6

// To a left-hander the swipe is read mirrored, with the other release point. `angle`: 0 to 180 degrees from straight
// up.
std::string swipe_key(int delivery_type, int distance, int reference_length, int angle, SwipeType side,
                      const SwipingBowler& bowler);
