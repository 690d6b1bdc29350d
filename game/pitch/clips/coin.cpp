// The coin of the toss. It slows down and lies still, with its face to the player, before the reactions begin.
#include <cmath>

#include "engine/animation/clip.hpp"

namespace game {

static const bool known = clip_bank("coin", [](std::string_view name) -> ClipPtr {
  if (name != "settles") return {};
  constexpr float length = 3, spins = 2.4f, turns = 3;
  auto clip = std::make_shared<Clip>(std::string(name), int(length * 30));
  clip->show = [](Node& coin, float seconds) {
    const float to_go = 360 * turns * std::pow(1 - std::min(1.f, seconds / spins), 1.5f);
    coin.local.rotation = Quaternion::from_euler({-to_go, 0, 0});
    coin.find("Back")->activate(cosine(to_go) < 0);
    coin.find("Edge")->activate(std::abs(cosine(to_go)) < 0.1f);  // otherwise the edge would cross the face
  };
  return clip;
});

}  // namespace game
