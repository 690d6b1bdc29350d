/*
 * Drives two small effects on a node: one recomputes scale and offset from the clock at each
 * update, the other starts a tween when enabled and deactivates its node at the end.
 */
#include "game/ui/hints.hpp"

#include <cmath>
#include <numbers>

SCENE_FIELDS(Beckons)
SCENE_FIELDS(RisesAway, seconds)

void Beckons::update() {  // down quickly, up slowly, a tap a second
  // Reduced to a fraction of a second while still a double, because a large clock value would lose
  // its fine steps as a float.
  const double time = std::chrono::duration<double>(now().real).count();
  // Half a second in, the sine is 1, so the scale is 0.86 and the offset the full (-22, 26). The
  // cube keeps the value near 0 around each whole second.
  const float down = std::pow(std::abs(std::sin(float(std::fmod(time, 1.0)) * std::numbers::pi_v<float>)), 3.f);
  node().local.scale = Vector3{1, 1, 1} * (1 - 0.14f * down);
  if (auto rect = node().get<Rect>()) rect->at(rect->home() + Vector2{-22, 26} * down);
}

void RisesAway::enabled() {
  auto group = node().get<Group>();
  group->alpha = 1;
  const float from = node().local.position.y;
  tween(this, seconds,
        [this, group, from] {
          return [this, group, from](float part) {
            node().local.position.y = from + 90 * part;
            // Stays at 1 for the first two thirds, then falls: 0.5 at part 5/6 and 0 at the end.
            group->alpha = std::min(1.f, 3 - 3 * part);
          };
        })
      .real_time()
      .then([self = Ref<Node>(&node())] {
        if (self) self->activate(false);
      });
}
