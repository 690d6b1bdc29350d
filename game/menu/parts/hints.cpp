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
  const float down = std::pow(std::abs(std::sin(float(std::fmod(real_time(), 1.0)) * std::numbers::pi_v<float>)), 3.f);
  node().local.scale = Vector3{1, 1, 1} * (1 - 0.14f * down);
  if (auto rect = node().get<Rect>()) rect->at(rect->home() + Vector2{-22, 26} * down);
}

void Pulses::update() {
  node().get<Picture>()->color.a =
      0.7f + 0.3f * std::sin(float(std::fmod(real_time(), 1.0)) * 2 * std::numbers::pi_v<float>);
}

void Rattles::update() {
  constexpr float every = 1.7f, lasts = 0.5f, turn = std::numbers::pi_v<float>;
  const float part = std::min(float(std::fmod(real_time(), every)) / lasts, 1.f);
  const auto rect = node().get<Rect>();
  rect->y(rect->home().y + 24 * std::sin(turn * part));
  node().local_euler({0, 0, 11 * (1 - part) * std::sin(6 * turn * part)});
}

void Gleams::update() {
  const float part = float(std::fmod(real_time(), every)) / seconds;
  node().get<Rect>()->x(from + (to - from) * std::min(part, 1.f));
}

// A random generator of its own, because nothing in a match may depend on the menu.
static float chance() {
  static std::minstd_rand bits(7);
  return float(bits() % 10000) / 10000;
}
void Twinkles::created() { next_ = real_time() + every * chance(); }
void Twinkles::update() {
  constexpr float lasts = 0.16f;
  const double since = real_time() - next_;
  if (since > lasts) {
    const Vector2 place{chance(), chance()};
    node().get<Rect>()->anchor({place, place});
    next_ = real_time() + every * (0.4 + chance());
  }
  const float size = since > 0 && since <= lasts ? std::sin(float(since) / lasts * std::numbers::pi_v<float>) : 0;
  node().local.scale = {size, size, size};
}

void RisesAway::enabled() {
  auto group = node().get<Group>();
  group->alpha = 1;
  const float from = node().local.position.y;
  tween(this, seconds,
        [this, group, from] {
          return [this, group, from](float part) {
            node().local.position.y = from + 90 * part;
            group->alpha = std::min(1.f, 3 - 3 * part);
          };
        })
      .real_time()
      .then([self = Ref<Node>(&node())] {
        if (self) self->activate(false);
      });
}

}  // namespace game
