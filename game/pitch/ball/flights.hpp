// The flight of a struck ball, by path number (1 to 2520) and collect point (0 to 2). Nothing is simulated: the number
// stands for the kind of stroke, its sector and the contact point, from which the path is computed. All points are in
// the world, for a right-handed batter. For a left-hander x changes sign.
#pragma once
#include "engine/engine.hpp"

namespace game {

constexpr Vector3 middle_of_ground{0, 0, 6.75f};  // centre of the rope's circle

struct BallPath {                                                    // the meaning of a path number
  enum Stroke { lofted, firm, late, balloon, slips } stroke = firm;  // perfect, good and ok hits; then edges
  int level = 0;     // the batter's ball-3 level; only matters for firm strokes
  float sector = 0;  // 0 to 9.5. A whole number lies between two fielding positions; s.5 points at position s + 1
  int line = 1;      // contact line 1 to 6
  int length = 0;    // class of the contact length: 0, 1, 2 for the lengths 1, 3, 5
  bool operator==(const BallPath&) const = default;
};
std::optional<BallPath> ball_path(int number);  // empty for the numbers between the groups

enum class FlightKind { near_stop, near_catch, far_stop, far_catch, rope, keeper_back, keeper_up };
struct FlightShape {  // a row of data/tables/flights.tsv
  int frames = 30, taken_frame = 30;
  float height = 0;
  float seconds() const { return float(frames) / 30; }
  float seconds_until_taken() const { return float(taken_frame) / 30; }  // seconds; a stopped ball is then thrown in
};
constexpr float throw_delay_seconds = 0.93f;  // seconds that the fielder holds a stopped ball before the throw
const FlightShape& flight_shape(FlightKind kind);
FlightKind flight_kind(const BallPath& ball, int collect_point);

// How a ball that crosses the rope ends on screen. This and its path beyond the rope are visual only.
enum class Ending {
  crowd_from_behind,    // a six into the crowd, with the camera behind the ball; a four that rolls to a stop
  crowd_from_ahead,     // a six into the crowd, seen from there
  crowd_from_side,      // the same, but at the end the camera looks from the side
  over_fielder,         // a six, flat over the fielder at the rope
  roof,                 // a six onto a stand's roof, and down behind it
  floodlight,           // a six into a floodlight
  stall,                // a six into the cups of a drinks stall
  car,                  // a six between two stands, onto the roof of a parked car
  boards,               // a four that hits the boards loudly
  past_diving_fielder,  // a four past a diving fielder
  bounce_over_rope,     // a four that bounces over the rope
};
struct Landing {
  Ending ending = Ending::crowd_from_behind;
  Vector3 point;  // where a six lands, or where a four hits the boards; for a right-handed batter
  bool camera_on_other_side = false;
  // Where the fielder is who comes too late for a four: metres before the end of the flight.
  std::optional<float> late_fielder_distance = 0.f;
};
struct StoppedBall {         // how a ball that a fielder stops is shown; visual only
  int runs = 0;              // that the batters take
  int run_variant = 0;       // selects what happens during the run, and the camera's view of it or of the fielder's joy
  bool cut_follows = true;   // a cut follows soon after the run
  float striker_lane_x = 1;  // x of the striker at the end of the run, for a right-hander
  Vector3 striker_at_hit{0, 0, .4f};        // where the striker stood at the hit
  Vector3 striker_after_stroke{0, 0, .4f};  // where the stroke has moved the striker
};
constexpr int run_variant_count = 6;  // three kinds, each seen from the left and from the right
inline bool is_thrown_at_stumps(int runs, int run_variant) {
  return (runs == 1 || runs == 2) && run_variant % 3 == runs;
}
inline bool is_near_collision(int runs, int run_variant) { return runs == 2 && run_variant % 3 == 1; }
bool is_six(const BallPath& ball, int collect_point);
constexpr float catch_height_above_head = 0.42f;  // metres; height at which a spectator holds a caught six
float landing_fraction(Ending ending);            // fraction of the flight time
Landing usual_landing(const BallPath& ball, Ending ending, bool camera_on_other_side = false);

Vector3 flight_start(const BallPath& ball);  // the contact point
// Where the ball is taken. A six flies on from there into the crowd.
Vector3 flight_end(const BallPath& ball, int collect_point);
Vector3 flight_point(const BallPath& ball, int collect_point, float fraction,  // fraction: 0 to 1 of the flight time
                     const Landing& landing = {});  // default: a six into the lower stand, a four just past the rope

}  // namespace game
