#include "engine/ui/strip.hpp"

namespace rt {

SCENE_FIELDS(Strip, first, start, swiped)

void Strip::go_to(int panel, bool at_once) {
  panel_ = std::clamp(panel, first, std::max(first, last()));
  if (at_once) at_ = float(panel_);
  place();
}

float Strip::offset(int panel) const { return (float(panel) - at_) * rect().size().x; }

bool Strip::touch_drag(const Touch& touch) {
  if (!draggable) return false;
  const Vector2 way = touch.at - touch.from;
  if (!held_ && std::abs(way.x) < std::abs(way.y)) return false;  // leaves it to a list in the panel
  held_ = true;
  float step = -touch.moved.x / std::max(rect().size().x, 1.f);
  const float next = at_ + step;
  if (next < float(first) || next > float(last())) step *= 0.3f;
  at_ += step;
  speed_ = lerp(speed_, step / float(std::max(now().real_delta, 1e-3)), 0.5f);
  place();
  return true;
}

void Strip::touch_up(const Touch&) {
  if (!std::exchange(held_, false)) return;
  // A flick moves on by one panel; a slow drag goes to the nearest one.
  const float flick = std::abs(speed_) > 0.8f ? std::copysign(0.5f, speed_) : 0;
  const int before = panel_, wanted = int(std::lround(at_ + flick));
  panel_ = std::clamp(std::clamp(wanted, before - 1, before + 1), first, last());
  speed_ = 0;
  if (panel_ != before) swiped(panel_);
}

void Strip::late_update() {
  if (!held_) {
    const float way = float(panel_) - at_;
    at_ = std::abs(way) < 0.001f ? float(panel_) : at_ + way * std::min(1.f, float(now().real_delta) * 13);
  }
  place();
}

void Strip::place() {
  for (int i = 0; i < int(node().child_count()); ++i)
    if (auto panel = node().child(std::size_t(i))->get<Rect>()) panel->x(offset(first + i));
}

}  // namespace rt
