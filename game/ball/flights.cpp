#include "game/ball/flights.hpp"

#include <algorithm>
#include <array>

#include "game/ball/all_coordinates.hpp"
#include "game/core/table.hpp"
#include "game/fielding/fielder_data.hpp"

namespace {

constexpr Vector3 ground_centre{0, 0, 6.75f};
constexpr float rope = 29,
                past_rope = 5;  // where a four stops rolling, and where a six passes over the man at the rope
constexpr float on_ground = 0.07f;

struct SixEnd {
  float radius, above, highest;
  float lands;  // part of the time; the rest is for those who see it land
};
SixEnd six_end(Ending ending) {
  if (ending == Ending::roof) return {94, 36, 44, 0.88f};
  if (ending == Ending::rope) return {41, on_ground, 5.5f, 0.84f};
  return {60, 6.2f, 19, 0.86f};  // into the hands of a spectator in the lower stand
}

constexpr std::array names{"near_stop", "near_catch", "far_stop", "far_catch", "rope", "keeper_back", "keeper_up"};

struct ShapeRow {
  std::string kind;
  int frames = 30;
  float height = 0;
  TABLE_ROW(kind, frames, height)
};

std::array<FlightShape, names.size()> read_shapes() {
  std::array<FlightShape, names.size()> shapes;
  for (auto& row : read_table<ShapeRow>("flights")) {
    auto place = std::ranges::find(names, row.kind);
    if (place == names.end()) log(Level::error, "data/tables/flights.tsv: there is no kind '" + row.kind + "'");
    else shapes[place - names.begin()] = {std::max(1, row.frames), row.height};
  }
  return shapes;
}

Vector3 flat(Vector3 v) { return {v.x, 0, v.z}; }
Vector3 position(int index) { return FielderData::GetFielderPosition(index); }

// The middle between two neighbouring places of a ring, or the place itself: see BallPath::sector.
Vector3 in_ring(float sector, int ring) {
  int whole = int(sector), next = (whole + 1) % 10;
  if (sector != float(whole)) return position(ring + next);
  return (position(ring + whole) + position(ring + next)) / 2;
}

Vector3 at_radius(float radius, Vector3 from, Vector3 towards) {  // so far from the middle of the ground
  Vector3 way = normalized(flat(towards - from)), centre = flat(from - ground_centre);
  float along = dot(way, centre);
  return flat(from) + way * (-along + std::sqrt(along * along - dot(centre, centre) + radius * radius));
}

bool in_the_air(const BallPath& ball, int point) {
  if (ball.stroke == BallPath::slips) return point == 0;
  return ball.stroke == BallPath::lofted || ball.stroke == BallPath::balloon ||
         (ball.stroke == BallPath::firm && (ball.level == 1 || (ball.level == 2 && point == 0)));
}

float highest(const BallPath& ball, int point) {  // of a ball in the air, in metres
  if (point == 0) return ball.stroke == BallPath::slips ? 1.2f : 2.2f;
  if (ball.stroke == BallPath::balloon) return point == 1 ? 8 : 5;
  return 10;
}

}  // namespace

bool is_six(const BallPath& ball, int point) {
  return point == 2 && in_the_air(ball, point) && ball.stroke != BallPath::balloon;
}

std::optional<BallPath> ball_path(int number) {
  if (number < 1 || number > 2520) return {};
  bool half = number >= 24 * 55 + 2;
  int place = number - (half ? 2 : 1), group = place / 24, rest = place % 24;
  if (rest % 4 == 3) return {};
  BallPath ball;
  ball.line = rest / 4 + 1, ball.length = rest % 4;
  if (half) group -= 5;  // 50 to 99 are the ten sectors again, half a sector on
  int block = group / 10 % 5;
  if (!half && group >= 50) {  // edges: 50 and 51 balloon, 53 goes to the slips
    if (group != 50 && group != 51 && group != 53) return {};
    ball.stroke = group == 53 ? BallPath::slips : BallPath::balloon;
    ball.sector = group == 51 ? 1 : 8;
    return ball;
  }
  ball.sector = float(group % 10) + (half ? 0.5f : 0);
  ball.stroke = block == 0 ? BallPath::lofted : block == 1 ? BallPath::late : BallPath::firm;
  ball.level = std::max(0, block - 2);
  return ball;
}

const FlightShape& flight_shape(FlightKind kind) {
  static const auto shapes = read_shapes();
  return shapes.at(std::size_t(kind));
}

FlightKind flight_kind(const BallPath& ball, int point) {
  if (point == 2) return FlightKind::rope;
  bool air = in_the_air(ball, point);
  if (point == 0) return air ? FlightKind::near_catch : FlightKind::near_stop;
  return air ? FlightKind::far_catch : FlightKind::far_stop;
}

Vector3 flight_start(const BallPath& ball) {
  return AllCoordinates::cpDictionary.at(ball.line * 10 + ball.length * 2 + 1).GetCpCoords();
}

Vector3 flight_end(const BallPath& ball, int point) {
  Vector3 aim = in_ring(ball.sector, point == 0 || ball.stroke == BallPath::late ? 0 : 10);
  if (ball.stroke == BallPath::slips) aim = point == 0 ? Vector3{3.3f, 0, -4.1f} : position(19);
  else if (ball.stroke == BallPath::balloon) aim = lerp(in_ring(ball.sector, 0), in_ring(ball.sector, 10), 0.4f);
  if (point == 2) aim = at_radius(rope + past_rope, {0, 0, 0.8f}, aim);
  aim.y = flight_shape(flight_kind(ball, point)).height;
  return aim;
}

float six_lands(Ending ending) { return six_end(ending).lands; }

static Vector3 six_point(const BallPath& ball, float part, Ending ending) {
  const SixEnd end = six_end(ending);
  const Vector3 from = flight_start(ball), rope_point = flight_end(ball, 2),
                to = at_radius(end.radius, {0, 0, 0.8f}, rope_point) + Vector3{0, end.above, 0};
  if (part > end.lands) {
    const float rest = (part - end.lands) / (1 - end.lands);
    if (ending == Ending::roof) return {to.x, -5, to.z};                                       // out of sight
    if (ending != Ending::rope) return to + Vector3{0, 0.7f * std::abs(sine(rest * 360)), 0};  // its new owner leaps
    return lerp(to, at_radius(50, {0, 0, 0.8f}, rope_point), rest) +
           Vector3{0, on_ground * rest + 3 * rest * (1 - rest), 0};  // over the grass to the boards
  }
  part /= end.lands;
  Vector3 at = lerp(from, to, part * (1.12f - 0.12f * part));  // the air takes a little of its speed
  at.y += 4 * part * (1 - part) * (end.highest - (from.y + to.y) / 2);
  return at;
}

Vector3 flight_point(const BallPath& ball, int point, float part, Ending ending) {
  part = std::clamp(part, 0.f, 1.f);
  if (is_six(ball, point)) return six_point(ball, part, ending);
  Vector3 from = flight_start(ball), to = flight_end(ball, point);
  if (in_the_air(ball, point)) {
    Vector3 at = lerp(from, to, part * (1.12f - 0.12f * part));  // the air takes a little of its speed
    at.y += 4 * part * (1 - part) * (highest(ball, point) - (from.y + to.y) / 2);
    return at;
  }
  // Down from the bat, a few low hops, then rolling ever slower.
  Vector3 at = lerp(from, to, 1 - (1 - part) * (1 - part) * (point == 2 ? 1 - 0.35f * part : 1));
  constexpr std::array hops{0.f, 0.05f, 0.13f, 0.19f, 0.23f};
  constexpr std::array tops{0.f, 0.35f, 0.15f, 0.05f};
  if (part < hops[1]) at.y = lerp(from, {0, on_ground, 0}, part / hops[1] * part / hops[1]).y;
  else {
    at.y = part < hops[4] ? on_ground : lerp(Vector3{0, on_ground, 0}, to, (part - hops[4]) / (1 - hops[4])).y;
    for (std::size_t i = 1; i + 1 < hops.size(); ++i)
      if (part >= hops[i] && part < hops[i + 1]) {
        float t = (part - hops[i]) / (hops[i + 1] - hops[i]);
        at.y += 4 * t * (1 - t) * tops[i];
      }
  }
  return at;
}
