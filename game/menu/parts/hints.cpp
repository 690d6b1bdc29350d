#include "game/menu/parts/hints.hpp"

#include <cmath>
#include <numbers>

namespace game {

SCENE_FIELDS(Beckons)
SCENE_FIELDS(Pulses)
SCENE_FIELDS(Rattles)
SCENE_FIELDS(Gleams, from, to, every, seconds)
SCENE_FIELDS(RisesAway, seconds)

void Beckons::update() {  // one tap a second: down quickly, up slowly
  const float pressed =
      std::pow(std::abs(std::sin(float(std::fmod(now().real_seconds(), 1.0)) * std::numbers::pi_v<float>)), 3.f);
  node().local.scale = Vector3{1, 1, 1} * (1 - 0.14f * pressed);
  if (auto rect = node().get<Rect>()) rect->at(rect->initial_position() + Vector2{-22, 26} * pressed);
}

void Pulses::update() {
  node().get<Picture>()->color.a =
      0.7f + 0.3f * std::sin(float(std::fmod(now().real_seconds(), 1.0)) * 2 * std::numbers::pi_v<float>);
}

void Rattles::update() {
  constexpr float interval = 1.7f, shake_seconds = 0.5f, half_turn = std::numbers::pi_v<float>;
  const float progress = std::min(float(std::fmod(now().real_seconds(), interval)) / shake_seconds, 1.f);
  const auto rect = node().get<Rect>();
  rect->y(rect->initial_position().y + 24 * std::sin(half_turn * progress));
  node().local_euler({0, 0, 11 * (1 - progress) * std::sin(6 * half_turn * progress)});
}

void Gleams::update() {
  const float progress = float(std::fmod(now().real_seconds(), every)) / seconds;
  node().get<Rect>()->x(from + (to - from) * std::min(progress, 1.f));
}

void RisesAway::enabled() {
  auto group = node().get<Group>();
  group->alpha = 1;
  const float start_y = node().local.position.y;
  tween(this, seconds,
        [this, group, start_y] {
          return [this, group, start_y](float part) {
            node().local.position.y = start_y + 90 * part;
            group->alpha = std::min(1.f, 3 - 3 * part);
          };
        })
      .real_time()
      .then([self = Ref<Node>(&node())] {
        if (self) self->activate(false);
      });
}

}  // namespace game
