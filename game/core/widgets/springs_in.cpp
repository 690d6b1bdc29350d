#include "game/core/widgets/springs_in.hpp"

#include <algorithm>
#include <chrono>

#include "engine/tween/tween.hpp"

namespace game {

SCENE_FIELDS(SpringsIn, seconds)

void SpringsIn::enabled() {
  started_at_ = now().real;
  at_rest_ = false;
  update();
}
void SpringsIn::update() {
  if (at_rest_) return;
  constexpr float start_scale = 0.8f;
  const float part = std::min(std::chrono::duration<float>(now().real - started_at_).count() / seconds, 1.f);
  const float scale = start_scale + (1 - start_scale) * eased(Ease::out_back, part);
  node().local.scale = {scale, scale, 1};
  at_rest_ = part >= 1;
}

}  // namespace game
