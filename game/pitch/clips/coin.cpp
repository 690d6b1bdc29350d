// The coin of the toss: it spins ever slower and ends with its face to the player. Its back shows the other side.
#include "engine/animation/clip.hpp"

namespace game {

namespace {
constexpr float length = 3;

float slows_down(float part) { return 360 * 4 * std::pow(1 - part, 1.5f); }  // degrees to go
float settles(float t) { return slows_down(t / length); }
float tips_over(float t) {  // it nearly stays on its back
  constexpr float hesitates = 2.45f, leans = 165;
  if (t < hesitates) return leans + slows_down(t / hesitates);
  const float part = (t - hesitates) / (length - hesitates);
  return leans * (1 - part * part);
}
}  // namespace

static const bool known = clip_bank("coin", [](std::string_view name) -> ClipPtr {
  if (name != "settles" && name != "tips over") return {};
  auto clip = std::make_shared<Clip>(std::string(name), int(length * 30));
  clip->show = [to_go = name == "settles" ? settles : tips_over](Node& coin, float seconds) {
    const float turned = -to_go(std::min(length, seconds));
    coin.local.rotation = Quaternion::from_euler({turned, 0, 0});
    coin.find("Back")->activate(cosine(turned) < 0);
  };
  return clip;
});

}  // namespace game
