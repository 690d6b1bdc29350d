#include "engine/ui/strip.hpp"

namespace rt {

SCENE_FIELDS(Strip, first, start, swiped)

void Strip::go_to(int panel, bool at_once) {
  panel_ = std::clamp(panel, first, std::max(first, last_panel()));
  if (at_once) position_ = float(panel_);
  place_panels();
}

float Strip::offset(int panel) const { return (float(panel) - position_) * rect().size().x; }

bool Strip::touch_drag(const Touch& touch) {
  if (!draggable) return false;
  const Vector2 movement = touch.at - touch.from;
  if (!is_dragged_ && std::abs(movement.x) < std::abs(movement.y)) return false;  // leaves it to a list in the panel
  is_dragged_ = true;
  float step = -touch.moved.x / std::max(rect().size().x, 1.f);
  const float next = position_ + step;
  if (next < float(first) || next > float(last_panel())) step *= 0.3f;
  position_ += step;
  speed_ = lerp(speed_, step / float(std::max(now().real_delta, 1e-3)), 0.5f);
  place_panels();
  return true;
}

void Strip::touch_up(const Touch&) {
  if (!std::exchange(is_dragged_, false)) return;
  // A flick moves on by one panel; a slow drag goes to the nearest one.
  const float flick = std::abs(speed_) > 0.8f ? std::copysign(0.5f, speed_) : 0;
  const int old_panel = panel_, nearest_panel = int(std::lround(position_ + flick));
  panel_ = std::clamp(std::clamp(nearest_panel, old_panel - 1, old_panel + 1), first, last_panel());
  speed_ = 0;
  if (panel_ != old_panel) swiped(panel_);
}

void Strip::late_update() {
  if (!is_dragged_) {
    const float remaining = float(panel_) - position_;
    position_ = std::abs(remaining) < 0.001f ? float(panel_)
                                             : position_ + remaining * std::min(1.f, float(now().real_delta) * 13);
  }
  place_panels();
}

void Strip::place_panels() {
  for (int i = 0; i < int(node().child_count()); ++i)
    if (auto panel = node().child(std::size_t(i))->get<Rect>()) panel->x(offset(first + i));
}

}  // namespace rt
