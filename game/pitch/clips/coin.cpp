// The coin of the toss: it spins ever slower and ends with its face to the player.
#include "engine/animation/clip.hpp"

namespace game {

static const bool known = clip_bank("coin", [](std::string_view name) -> ClipPtr {
  if (name != "toss") return {};
  constexpr float length = 2.7f, turns = 5;
  auto clip = std::make_shared<Clip>("toss", int(length * 30));
  clip->show = [](Node& coin, float seconds) {
    const float left = 1 - std::min(1.f, seconds / length);
    coin.local.rotation = Quaternion::from_euler({0, 360 * turns * (1 - left * left), 0});
  };
  return clip;
});

}  // namespace game
