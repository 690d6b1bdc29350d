// What a bowler's swipe stands for: a length by how far it goes, a line by its angle.
#pragma once

namespace game {

enum class SwipeType { RightSide, LeftSide };
enum class BallDirection { left, straight, right };  // how a delivery moves, as the bowler sees it

BallDirection ball_direction(int delivery_type);
int swipe_length(int distance, int reference_length, bool spinner);  // a BallLength
// A line code, 1 to 6. `angle`: 0 to 180 degrees from straight up.
int swipe_line(int angle, SwipeType side, int length, BallDirection direction, bool spinner);

}  // namespace game
