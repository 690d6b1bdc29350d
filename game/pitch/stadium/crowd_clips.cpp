// The crowd moves in three layers, each with a small delay after the previous one.
#include "engine/animation/clip.hpp"

namespace game {

namespace {
ClipPtr crowd_clip(std::string_view name) {
  const float delay = name.ends_with("light") ? 0.f : name.ends_with("medium") ? 0.33f : 0.66f;
  if (name.starts_with("jump"))
    return moving_clip("crowd/" + std::string(name), 18, {}, "", [delay](float time) {
      const float cycle = time / 0.6f + delay, up = cycle - std::floor(cycle);
      return Placement{{0, 2.4f * up * (1 - up), 0}, {}, {1, 1, 1}};
    });
  return moving_clip("crowd/" + std::string(name), 90, {}, "", [delay](float time) {
    return Placement{{0, 0.04f * sine(360 * (time / 3 + delay)), 0}, {}, {1, 1, 1}};
  });
}
const bool registered = register_clip_bank("crowd", crowd_clip);
}  // namespace

}  // namespace game
