// Converts a bowler's swipe: its distance selects the length, its angle the line.
#pragma once

namespace game {

enum class SwipeType { RightSide, LeftSide };
enum class BallDirection { left, straight, right };  // sideways movement of a delivery, from the bowler's view

BallDirection ball_direction(int delivery_type);
int swipe_length(int distance, int reference_length, bool spinner);  // returns a BallLength
// Returns a line code, 1 to 6. `angle`: 0 to 180 degrees from straight up.
int swipe_line(int angle, SwipeType side, int length, BallDirection direction, bool spinner);

}  // namespace game
