// The coin of the toss. It slows down and lies still, with its face to the player, before the reactions begin.
#include <cmath>

#include "engine/animation/clip.hpp"

namespace game {

static const bool registered = register_clip_bank("coin", [](std::string_view name) -> ClipPtr {
  if (name != "settles") return {};
  constexpr float length = 3, spin_seconds = 2.4f, turns = 3;
  auto clip = std::make_shared<Clip>(std::string(name), int(length * 30));
  clip->on_frame = [](Node& coin, float seconds) {
    const float angle_left = 360 * turns * std::pow(1 - std::min(1.f, seconds / spin_seconds), 1.5f);
    coin.local.rotation = Quaternion::from_euler({-angle_left, 0, 0});
    coin.find("Back")->activate(cosine(angle_left) < 0);
    coin.find("Edge")->activate(std::abs(cosine(angle_left)) < 0.1f);  // otherwise the edge would cross the face
  };
  return clip;
});

}  // namespace game
