// Where a struck ball flies, by its path number (1 to 2520) and the point where it is collected (0 to 2). Nothing is
// simulated: the number names the kind of stroke, its sector and the contact point; this file turns that into a path.
// All points are the world's, for a right-handed batsman; for a left-hander x changes sign.
#pragma once
#include "engine/engine.hpp"

namespace game {

constexpr Vector3 middle_of_ground{0, 0, 6.75f};  // round it runs the rope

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
  int frames = 30, taken = 30;
  float height = 0;
  float seconds() const { return float(frames) / 30; }
  float taken_after() const { return float(taken) / 30; }  // seconds; what is stopped is then thrown in
};
constexpr float thrown_after = 0.93f;  // seconds that a stopped ball is in the hand
const FlightShape& flight_shape(FlightKind kind);
FlightKind flight_kind(const BallPath& ball, int collect_point);

// How a ball over the rope is shown to end. Only for the eye, as is its way beyond the rope.
enum class Ending {
  behind,  // sixes into the crowd, the camera behind the ball all the way; fours roll to a stop
  ahead,   // sixes into the crowd, seen by those who wait for it
  beside,  // the same, and at last it looks on from the side
  over,    // sixes flat over the man at the rope
  roof,    // sixes on a stand's roof, and down behind it
  lamps,   // sixes into a floodlight
  stall,   // sixes among the cups of a drinks stall
  car,     // sixes between two stands, on the roof of a parked car
  boards,  // fours into the boards, with a bang
  dive,    // fours past a man who dives for them
  hops,    // fours over the rope on the bounce
};
struct Landing {
  Ending ending = Ending::behind;
  Vector3 place;                   // where a six comes down, or a four hits the boards; for a right-handed batsman
  bool other_side = false;         // of the camera
  std::optional<float> man = 0.f;  // who comes too late for a four: so many metres before the flight's end
};
struct Stopped {             // how a ball that a fielder stops is shown; only for the eye, too
  int runs = 0;              // what the batters make of it
  int manner = 0;            // what happens as they run, and from where one sees it, or sees him exult
  bool cut_follows = true;   // soon after the run
  float lane = 1;            // x of the striker when he comes home, if he is right-handed
  Vector3 stood{0, 0, .4f};  // where he stood when he hit it
  Vector3 rests{0, 0, .4f};  // where his stroke has led him
};
constexpr int run_manners = 6;  // three kinds, each from the left and from the right
inline bool thrown_at_stumps(int runs, int manner) { return (runs == 1 || runs == 2) && manner % 3 == runs; }
inline bool nearly_collide(int runs, int manner) { return runs == 2 && manner % 3 == 1; }
bool is_six(const BallPath& ball, int collect_point);
constexpr float above_his_head = 0.42f;  // metres; there a spectator holds a six that he has caught
float lands_at(Ending ending);           // part of its time
Landing usual_landing(const BallPath& ball, Ending ending, bool other_side = false);

Vector3 flight_start(const BallPath& ball);  // the contact point
Vector3 flight_end(const BallPath& ball,
                   int collect_point);  // where it is taken; a six flies on from there into the crowd
Vector3 flight_point(
    const BallPath& ball, int collect_point, float part,  // part 0 to 1 of its time
    const Landing& landing = {});  // without a place: a six into the lower stand, a four just over the rope

}  // namespace game
