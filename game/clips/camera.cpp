// What the match camera does once a ball is struck: it cuts to a place behind the striker's shoulder, from where ball and
// fielder stay in the portrait picture, and travels after them. A clip serves 24 neighbouring paths of the ball.
#include "game/ball/flights.hpp"
#include "game/clips/recipes.hpp"

namespace clips {
namespace {

constexpr float cut = .2f;  // after the contact

ClipPtr follows(const std::string& name, int point, int clip) {
  const int first = 24 * (clip <= 54 ? clip : clip - 1) + 1;
  std::optional<BallPath> path;
  for (int number = first + 12; number > first && !path; --number) path = ball_path(number);
  if (!path) return still_clip(name, 3);
  const Vector3 end = flight_end(*path, point);
  const float seconds = flight_shape(flight_kind(*path, point)).seconds(), far = length(end);
  const Vector3 way = normalized(Vector3{end.x, 0, end.z - .8f});
  // High behind the striker; a long ball is followed half of its way.
  const Vector3 from = Vector3{0, 0, .8f} - way * 7.5f + Vector3{0, 4.6f, 0};
  const Vector3 to = Vector3{end.x, 0, end.z} - way * (point == 0 ? 8.5f : 11.5f) + Vector3{0, point == 0 ? 3.4f : 4.4f, 0};
  return moving_clip(name, int((seconds + 2.5f) * 30), {}, "Camera", [=, path = *path](float t) {
    const float part = std::min(1.f, (t + cut) / seconds);
    const float travelled = smooth((t + .2f) / (seconds * .95f));
    const Vector3 at = mix(from, to, travelled * (far > 12 ? 1.f : .6f));
    const Vector3 ball = flight_point(path, point, part), taker = Vector3{end.x, 1, end.z};
    // The ball early on, then the man who waits for it, and never so high that the ground is lost.
    Vector3 aim = mix(ball, taker, .25f + .55f * smooth(part * 1.1f));
    aim.y = std::min(aim.y, 1 + distance(at, aim) * .34f);
    return Placement{at, Quaternion::looking(aim - at), {1, 1, 1}};
  });
}

ClipPtr celebration(const std::string& name) {  // round the six men near the bowler's wicket
  return moving_clip(name, 180, {}, "Camera", [](float t) {
    const Vector3 middle{-3.4f, 1.1f, 11.4f};
    const float yaw = mix(-20, 35, smooth(t / 6));
    const Vector3 at = middle + heading(yaw) * mix(9, 6.4f, smooth(t / 5)) + Vector3{0, mix(3.2f, 1.4f, smooth(t / 5)), 0};
    return Placement{at, Quaternion::looking(middle - at), {1, 1, 1}};
  });
}

}  // namespace

std::vector<Recipe> camera() {
  std::vector<Recipe> all{{"celebration", celebration}};
  for (int point = 0; point < 3; ++point)
    for (int clip = 0; clip <= 105; ++clip)
      all.push_back({std::to_string(point) + " " + std::to_string(clip), [=](const std::string& name) { return follows(name, point, clip); }});
  return all;
}

}  // namespace clips
