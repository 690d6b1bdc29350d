#include "game/ui/beckons.hpp"

#include <cmath>
#include <numbers>

SCENE_FIELDS(Beckons)

void Beckons::update() {  // down quickly, up slowly, a tap a second
  const double time = std::chrono::duration<double>(now().real).count();
  const float down = std::pow(std::abs(std::sin(float(std::fmod(time, 1.0)) * std::numbers::pi_v<float>)), 3.f);
  node().local.scale = Vector3{1, 1, 1} * (1 - 0.14f * down);
  if (auto rect = node().get<Rect>()) rect->at(rect->home() + Vector2{-22, 26} * down);
}
