#include "game/pitch/ball/struck_clips.hpp"

#include "game/pitch/ball/all_coordinates.hpp"
#include "game/pitch/ball/edges.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

Ref<Ball3AnimManager>& Ball3AnimManager::Instance = initially();

SCENE_FIELDS(Ball3AnimManager)

namespace {

constexpr int path_count = 2521;
const char* const moved_node_path = "Ball/Ball3";  // path below the animated node: the mirrored node, then the ball

Quaternion rolling_rotation(Vector3 from, Vector3 at) {  // rotation of a rolling ball after this distance
  const Vector3 direction = at - from;
  return Quaternion::around({direction.z, 0, -direction.x}, std::fmod(length(direction) * 500, 360.f));
}

// Far from the camera the ball is drawn larger so that players can follow it. In a hand it has its real size.
float display_scale(int point, float fraction) {
  const float far =
      point == 2 ? std::min(1.f, 3 * fraction) + std::max(0.f, 2 * fraction - 1) : 4 * fraction * (1 - fraction);
  return 1 + 2 * far;
}

BallPath nearest_path(int number) {  // numbers without a path use that of the nearest lower number
  for (int n = std::clamp(number, 1, path_count - 1); n > 0; --n)
    if (auto path = ball_path(n)) return *path;
  return {};
}

ClipPtr struck_ball_clip(int point, int number, const Landing& landing = {}) {
  const BallPath path = nearest_path(number);
  const FlightShape& shape = flight_shape(flight_kind(path, point));
  return moving_clip("ball3/" + std::to_string(number) + " " + std::to_string(point), shape.frames,
                     {{float(shape.frames), "Ball3AtEndFrame"}}, moved_node_path,
                     [path, point, landing, from = flight_start(path), shape](float seconds) {
                       const float fraction = seconds / shape.seconds(),
                                   size = display_scale(point, std::min(seconds / shape.seconds_until_taken(), 1.f));
                       Vector3 at = flight_point(path, point, fraction, landing);
                       at.y += 0.07f * (size - 1);  // keeps the larger ball above the grass
                       return Placement{at, rolling_rotation(from, at), {size, size, size}};
                     });
}

FlightKind keeper_flight(const Ball3OeIeData& edge) {
  return edge.isSpin ? FlightKind::keeper_up : FlightKind::keeper_back;
}

// An inside edge that hits the stumps and drops behind them.
Vector3 inside_edge_point(Vector3 from, float seconds) {
  constexpr float hit_seconds = 0.16f;
  const Vector3 stumps{0, 0.5f, 0.16f};
  if (seconds < hit_seconds) return lerp(from, stumps, seconds / hit_seconds);
  const float since_hit = seconds - hit_seconds;
  return {0.9f * since_hit, std::max(0.07f, 0.5f + 1.2f * since_hit - 4.9f * since_hit * since_hit),
          0.16f - 1.6f * since_hit};
}

ClipPtr edge_clip(int index, bool bowled = false) {
  const Ball3OeIeData& edge = Ball3OeIeData::at(index);
  const int raw = edge.rawCpLength, corrected = raw >= 7 ? raw - 6 : raw;
  const Vector3 from = AllCoordinates::cpDictionary.at(edge.cpLine * 10 + corrected).GetCpCoords(),
                to = edge.keeperGroundPosition;
  const FlightShape& shape = flight_shape(keeper_flight(edge));
  return moving_clip("ball3/edge " + edge.key, shape.frames, {{float(shape.frames), "Ball3AtEndFrame"}},
                     moved_node_path, [from, to, bowled, length = shape.seconds()](float seconds) {
                       const float fraction = std::min(1.f, seconds / length);
                       Vector3 at = bowled ? inside_edge_point(from, seconds) : lerp(from, to, fraction);
                       if (!bowled) at.y += fraction * (1 - fraction) * 0.8f;
                       return Placement{at, rolling_rotation(from, at)};
                     });
}

// Names of these clips: "177 2" (path and collect point) or "edge 12".
const bool clips_registered = register_clip_bank("ball3", [](std::string_view name) -> ClipPtr {
  int first = 0, second = 0;
  auto words = split(name, ' ');
  if (words.size() != 2 || !read_value(words[1], second)) return {};
  if (words[0] == "edge") return second >= 0 && second < 768 ? edge_clip(second) : nullptr;
  if (!read_value(words[0], first) || !ball_path(first) || second < 0 || second > 2) return {};
  return struck_ball_clip(second, first);
});

}  // namespace

ClipPtr GenericAnimHolder::clip(int index) const { return struck_ball_clip(collect_point, index); }
ClipPtr GenericAnimationHolder::GetGenericAnimation(int point, int number, const Landing& landing) const {
  return struck_ball_clip(point, number, landing);
}
float GenericAnimationHolder::GetGenericAnimationLength(int point, int number) const {
  return flight_shape(flight_kind(nearest_path(number), point)).seconds();
}
ClipPtr GenericAnimationHolder::GetKeeperAnim(int index, bool bowled) const { return edge_clip(index, bowled); }
ClipPtr GenericAnimationHolder::GetCameraClip(int point, int index, const Landing& landing,
                                              const StoppedBall& stopped) const {
  return clips::ball_camera_clip(point, index, landing, stopped);
}
ClipPtr GenericAnimationHolder::GetCameraCelebarationClip() const { return find_clip("camera/celebration"); }
float GenericAnimationHolder::GetKeeperAnimLength(int index) const {
  return flight_shape(keeper_flight(Ball3OeIeData::at(index))).seconds();
}

void Ball3AnimManager::choose_landing(int collect_point, int path_number, const FindPlace& find_place) {
  landing = {};
  run_variant = the_match().tutorial ? 0 : (run_variant + 1) % run_variant_count;  // the coach explains a plain run
  if (collect_point != 2) return;
  const BallPath path = nearest_path(path_number);
  // So that not every match begins with the same ending. A lesson begins with the stands.
  if (!std::exchange(first_ending_chosen_, true)) {
    const auto& match = the_match();
    const int first = match.tutorial ? 0 : std::max(0, match.striker() + match.bowler());
    for (Turns* turns : {&sixes_, &fours_}) std::ranges::rotate(*turns, turns->begin() + first % int(turns->size()));
  }
  auto& turns = is_six(path, collect_point) ? sixes_ : fours_;
  for (auto turn = turns.begin(); turn != turns.end(); ++turn) {
    landing = usual_landing(path, turn->ending, turn->camera_on_other_side);
    const auto found_point = find_place(turn->ending, landing.point);
    if (!found_point) continue;
    landing.point = *found_point;
    turn->camera_on_other_side = !turn->camera_on_other_side;
    std::rotate(turn, turn + 1, turns.end());
    return;
  }
}

const Ball3DestinationPointsData& Ball3DestinationPointsData::asset() {
  static const auto data = [] {
    Ball3DestinationPointsData data;
    data.ball3DestinationPoints.resize(path_count);
    for (int number = 0; number < path_count; ++number)
      for (int point = 0; point < 3; ++point) {
        Vector3 end = flight_end(nearest_path(number), point);
        data.ball3DestinationPoints[number].endPoints[point] = {-end.x, end.y, end.z};
      }
    return data;
  }();
  return data;
}

}  // namespace game
