#include "game/core/widgets/twinkles.hpp"

#include <cmath>
#include <numbers>
#include <random>

#include "engine/ui/widgets.hpp"

namespace game {

SCENE_FIELDS(Twinkles, every)

// A random generator of its own, because nothing in a match may depend on its picture.
static float random_fraction() {
  static std::minstd_rand generator(7);
  return float(generator() % 10000) / 10000;
}
void Twinkles::created() { next_flash_at_ = now().real_seconds() + every * random_fraction(); }
void Twinkles::update() {
  constexpr float flash_seconds = 0.16f;
  const double flash_age = now().real_seconds() - next_flash_at_;
  if (flash_age > flash_seconds) {
    const Vector2 anchor{random_fraction(), random_fraction()};
    node().get<Rect>()->anchor({anchor, anchor});
    next_flash_at_ = now().real_seconds() + every * (0.4 + random_fraction());
  }
  const float size = flash_age > 0 && flash_age <= flash_seconds
                         ? std::sin(float(flash_age) / flash_seconds * std::numbers::pi_v<float>)
                         : 0;
  node().local.scale = {size, size, size};
}

}  // namespace game
