// A verdict that lands on the screen like a stamp and then pulses slowly.
#include "engine/animation/clip.hpp"

namespace game {

static const bool registered = register_clip_bank("stamp", [](std::string_view name) -> ClipPtr {
  if (name != "lands") return {};
  constexpr float length = 8, fall_seconds = 0.22f;
  auto clip = std::make_shared<Clip>("lands", int(length * 30));
  clip->on_frame = [](Node& word, float seconds) {
    const float since_landing = seconds - fall_seconds;
    const float size = since_landing < 0 ? 1 + 2.2f * (since_landing / fall_seconds) * (since_landing / fall_seconds)
                                         : 1 - 0.16f * std::exp(-7 * since_landing) * std::cos(22 * since_landing) +
                                               0.03f * std::sin(3 * since_landing);
    word.local.scale = {size, size, 1};
  };
  return clip;
});

}  // namespace game
