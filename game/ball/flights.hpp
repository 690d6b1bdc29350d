// Where a struck ball flies, by its path number (1 to 2520) and the point where it is collected (0 to 2). Nothing is
// simulated: the number names the kind of stroke, its sector and the contact point; this file turns that into a path.
// All points are the world's, for a right-handed batsman; for a left-hander x changes sign.
#pragma once
#include "engine/engine.hpp"

struct BallPath {                                                    // what a path number stands for
  enum Stroke { lofted, firm, late, balloon, slips } stroke = firm;  // timing window 1, 2, 3; edges
  int level = 0;     // the batsman's ball-3 level; it only matters for firm strokes
  float sector = 0;  // 0 to 9.5: a whole one lies between two fielding positions, s.5 points at position s + 1
  int line = 1;      // contact line 1 to 6
  int length = 0;    // class of the contact length: 0, 1, 2 for lengths 1, 3, 5
  bool operator==(const BallPath&) const = default;
};
std::optional<BallPath> ball_path(int number);  // none for the numbers between the runs of three

enum class FlightKind { near_stop, near_catch, far_stop, far_catch, rope, keeper_back, keeper_up };
struct FlightShape {  // data/tables/flights.tsv
  int frames = 30;
  float height = 0;
  float seconds() const { return float(frames) / 30; }
};
const FlightShape& flight_shape(FlightKind kind);
FlightKind flight_kind(const BallPath& ball, int collect_point);

// How a ball over the rope is shown: from behind, from beside it, from where it comes down, out over the roof, or flat
// over the man at the rope. Only for the eye, as is the way of a six beyond the rope. Fours know the first three.
enum class Ending { behind, ahead, beside, roof, rope };
bool is_six(const BallPath& ball, int collect_point);
float six_lands(Ending ending);  // part of its time

Vector3 flight_start(const BallPath& ball);  // the contact point
Vector3 flight_end(const BallPath& ball,
                   int collect_point);  // where it is taken; a six flies on from there into the crowd
Vector3 flight_point(const BallPath& ball, int collect_point, float part,  // part 0 to 1 of its time
                     Ending ending = Ending::behind);
