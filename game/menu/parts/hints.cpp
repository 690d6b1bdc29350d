#include "game/menu/parts/hints.hpp"

#include <cmath>
#include <numbers>
#include <random>

namespace game {

SCENE_FIELDS(Beckons)
SCENE_FIELDS(Pulses)
SCENE_FIELDS(Rattles)
SCENE_FIELDS(Gleams, from, to, every, seconds)
SCENE_FIELDS(Twinkles, every)
SCENE_FIELDS(RisesAway, seconds)

static double real_time() { return std::chrono::duration<double>(now().real).count(); }

void Beckons::update() {  // one tap a second: down quickly, up slowly
  const float pressed =
      std::pow(std::abs(std::sin(float(std::fmod(real_time(), 1.0)) * std::numbers::pi_v<float>)), 3.f);
  node().local.scale = Vector3{1, 1, 1} * (1 - 0.14f * pressed);
  if (auto rect = node().get<Rect>()) rect->at(rect->initial_position() + Vector2{-22, 26} * pressed);
}

void Pulses::update() {
  node().get<Picture>()->color.a =
      0.7f + 0.3f * std::sin(float(std::fmod(real_time(), 1.0)) * 2 * std::numbers::pi_v<float>);
}

void Rattles::update() {
  constexpr float interval = 1.7f, shake_seconds = 0.5f, half_turn = std::numbers::pi_v<float>;
  const float progress = std::min(float(std::fmod(real_time(), interval)) / shake_seconds, 1.f);
  const auto rect = node().get<Rect>();
  rect->y(rect->initial_position().y + 24 * std::sin(half_turn * progress));
  node().local_euler({0, 0, 11 * (1 - progress) * std::sin(6 * half_turn * progress)});
}

void Gleams::update() {
  const float progress = float(std::fmod(real_time(), every)) / seconds;
  node().get<Rect>()->x(from + (to - from) * std::min(progress, 1.f));
}

// A random generator of its own, because nothing in a match may depend on the menu.
static float random_fraction() {
  static std::minstd_rand generator(7);
  return float(generator() % 10000) / 10000;
}
void Twinkles::created() { next_flash_at_ = real_time() + every * random_fraction(); }
void Twinkles::update() {
  constexpr float flash_seconds = 0.16f;
  const double flash_age = real_time() - next_flash_at_;
  if (flash_age > flash_seconds) {
    const Vector2 anchor{random_fraction(), random_fraction()};
    node().get<Rect>()->anchor({anchor, anchor});
    next_flash_at_ = real_time() + every * (0.4 + random_fraction());
  }
  const float size = flash_age > 0 && flash_age <= flash_seconds
                         ? std::sin(float(flash_age) / flash_seconds * std::numbers::pi_v<float>)
                         : 0;
  node().local.scale = {size, size, size};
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
