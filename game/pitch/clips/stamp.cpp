// A verdict that lands on the screen like a stamp and then pulses slowly.
#include "engine/animation/clip.hpp"

namespace game {

static const bool known = clip_bank("stamp", [](std::string_view name) -> ClipPtr {
  if (name != "lands") return {};
  constexpr float length = 8, fall = 0.22f;
  auto clip = std::make_shared<Clip>("lands", int(length * 30));
  clip->show = [](Node& word, float seconds) {
    const float since = seconds - fall;
    const float size = since < 0
                           ? 1 + 2.2f * (since / fall) * (since / fall)
                           : 1 - 0.16f * std::exp(-7 * since) * std::cos(22 * since) + 0.03f * std::sin(3 * since);
    word.local.scale = {size, size, 1};
  };
  return clip;
});

}  // namespace game
