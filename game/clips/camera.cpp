// What the match camera does once a ball is struck: it cuts to a place behind the striker's shoulder, from where ball
// and fielder stay in the portrait picture, and travels after them. A clip serves 24 neighbouring paths of the ball.
#include "game/ball/flights.hpp"
#include "game/clips/recipes.hpp"

namespace clips {
namespace {

constexpr float cut = .2f;                  // after the contact
constexpr float back[] = {6.5f, 8.5f, 13};  // from where the ball is taken, or from behind the rope

float rises(Vector3 way) { return arc_tangent(way.y, length(Vector3{way.x, 0, way.z})); }  // degrees

ClipPtr follows(const std::string& name, int point, int clip) {
  const int first = 24 * (clip <= 54 ? clip : clip - 1) + 1;
  std::optional<BallPath> path;
  for (int number = first + 12; number > first && !path; --number) path = ball_path(number);
  if (!path) return still_clip(name, 3);
  const Vector3 end = flight_end(*path, point);
  const float seconds = flight_shape(flight_kind(*path, point)).seconds(), far = length(end);
  const Vector3 way = normalized(Vector3{end.x, 0, end.z - .8f});
  // Behind the striker at first, who ends his stroke in the picture; then over him after the ball, and close to the man
  // when it comes to him.
  const Vector3 from = Vector3{0, 0, .8f} - way * 9 + Vector3{way.z, 0, -way.x} * 1 +
                       Vector3{0, 3.4f + 1.3f * std::max(0.f, way.z), 0};  // over the keeper
  // Beside the striker rather than above him: the camera turns to him when the ball is over.
  const float ahead = distance(Vector3{end.x, 0, end.z}, Vector3{0, 0, .8f}) - back[point];
  const Vector3 to = Vector3{0, 0, .8f} + way * ahead + Vector3{way.z, 0, -way.x} * std::clamp(7 - ahead, 0.f, 3.2f) +
                     Vector3{0, 3.5f, 0};
  return moving_clip(name, int((seconds + 2.5f) * 30), {}, "Camera", [=, path = *path](float t) {
    const float part = std::min(1.f, (t + cut) / seconds), travelled = smooth((part - .12f) / .88f);
    // High over the heads of all whom it passes.
    const float above = std::min(3.2f, far * .16f) * smooth(travelled * 5) * (1 - smooth((travelled - .65f) / .35f));
    const Vector3 at = mix(from, to, travelled * (far > 12 ? 1.f : .75f)) + Vector3{0, above, 0};
    // Between the ball and the man who waits for it. The ground stays in the picture as long as a high ball does, which
    // never goes behind the score.
    const Vector3 ball = flight_point(path, point, part) - at, man = Vector3{end.x, 1, end.z} - at;
    const Vector3 aim = mix(normalized(ball), normalized(man), .35f + .3f * smooth(part * 1.1f));
    const float needed = rises(ball) - 22, highest = mix(-9, 2, smooth(part * 2.5f));
    return Placement{
        at,
        Quaternion::from_euler({-std::max(std::min(rises(aim), highest), needed), arc_tangent(aim.x, aim.z), 0}),
        {1, 1, 1}};
  });
}

ClipPtr celebration(const std::string& name) {  // round the six men near the bowler's wicket
  return moving_clip(name, 180, {}, "Camera", [](float t) {
    const Vector3 middle{-3.4f, 1.1f, 11.4f};
    const float yaw = mix(-20, 35, smooth(t / 6));
    const Vector3 at =
        middle + heading(yaw) * mix(9, 6.4f, smooth(t / 5)) + Vector3{0, mix(3.2f, 1.4f, smooth(t / 5)), 0};
    return Placement{at, Quaternion::looking(middle - at), {1, 1, 1}};
  });
}

}  // namespace

std::vector<Recipe> camera() {
  std::vector<Recipe> all{{"celebration", celebration}};
  for (int point = 0; point < 3; ++point)
    for (int clip = 0; clip <= 105; ++clip)
      all.push_back({std::to_string(point) + " " + std::to_string(clip),
                     [=](const std::string& name) { return follows(name, point, clip); }});
  return all;
}

}  // namespace clips
