#include "engine/ui/widgets.hpp"

#include "engine/render/roll.hpp"
#include "engine/runtime/statics.hpp"

namespace rt {

SCENE_FIELDS(Label, text, size, color, font, align, upright, wraps, even, brackets_below, fits, outline, outline_width,
             shadow, line_height)
SCENE_FIELDS(Picture, picture, color, fill_from, fill, keeps_shape, round, silhouette, touchable)
SCENE_FIELDS(Group, alpha, covered, touchable)
SCENE_FIELDS(Mask)
SCENE_FIELDS(Blur, passes)
SCENE_FIELDS(Snapshot)
SCENE_FIELDS(Button, clicked, usable, shrinks, silent, &Button::press)
SCENE_FIELDS(Toggle, on, mark, changed)
SCENE_FIELDS(Bar, value, filling)
SCENE_FIELDS(Slider, value, from, to, whole, knob, changed)
SCENE_FIELDS(Scroll, content, horizontal, vertical, draggable, rests_every, changed)
SCENE_FIELDS(Spinner, speed)
SCENE_FIELDS(Canvas, order, depth, in_world)

Rect& Widget::rect() const {
  if (!rect_) rect_ = rect_of(&node());
  return *rect_;
}

// ---- buttons and the like

Event<Button&>& button_clicked() {
  static Event<Button&>& event = initially();
  return event;
}

void Button::press() {
  if (!usable || !enabled_now()) return;
  button_clicked()(*this);
  clicked();
}
bool Button::touch_down(const Touch&) { return down_ = true; }
void Button::touch_up(const Touch&) { down_ = false; }
bool Button::touch_click(const Touch&) {
  press();
  return true;
}
void Button::disabled() { down_ = false; }

void Toggle::set(bool to) {
  bool changes = std::exchange(on, to) != to;
  if (mark) mark->activate(on);
  if (changes) changed(on);
}
bool Toggle::touch_click(const Touch&) {
  set(!on);
  return true;
}

void Bar::late_update() {
  if (!filling) return;
  filling->anchor({{0, 0}, {std::clamp(value, 0.f, 1.f), 1}});
}

void Slider::set(float to) {
  to = std::clamp(to, from, this->to);
  if (whole) to = std::round(to);
  bool changes = std::exchange(value, to) != to;
  float part = this->to > from ? (value - from) / (this->to - from) : 0;
  if (knob) knob->anchor({{part, 0.5f}, {part, 0.5f}});
  if (changes) changed(value);
}
bool Slider::touch_down(const Touch& touch) { return touch_drag(touch); }
bool Slider::touch_drag(const Touch& touch) {
  float width = rect().size().x, place = rect().local(touch.at).x + rect().pivot().x * width;
  if (width > 0) set(from + (to - from) * place / width);
  return true;
}

void Spinner::update() {
  node().local.rotation = node().local.rotation * Quaternion::around({0, 0, 1}, -speed * float(now().real_delta));
}

// ---- scrolling: `offset` is the distance from the window's lower left to the content's

Vector2 Scroll::room() const {
  Vector2 more = content->size() - rect().size();
  return {std::max(more.x, 0.f), std::max(more.y, 0.f)};
}
void Scroll::place(Vector2 offset) {
  Vector2 corner = offset - rect().pivot() * rect().size() + content->pivot() * content->size();
  auto& at = content->node().local.position;
  at.x = horizontal ? corner.x : at.x, at.y = vertical ? corner.y : at.y;
}
namespace {
Vector2 offset_of(const Rect& window, const Rect& content) {
  window.refresh(), content.refresh();
  auto& at = content.node().local.position;
  return Vector2{at.x, at.y} + window.pivot() * window.size() - content.pivot() * content.size();
}
float past(float offset, float least, float most) {
  return offset < least ? offset - least : offset > most ? offset - most : 0;
}
}  // namespace

Vector2 Scroll::position() const {
  Vector2 room = this->room(), offset = offset_of(rect(), *content);
  return {room.x > 0 ? -offset.x / room.x : 0, room.y > 0 ? -offset.y / room.y : 1};
}
void Scroll::position(Vector2 part) {
  Vector2 room = this->room(), top = rect().size() - content->size();
  place({-room.x * part.x, room.y > 0 ? -room.y * part.y : top.y});
  speed_ = {};
}
Vector2 Scroll::overshoot() const {
  Vector2 offset = offset_of(rect(), *content), room = this->room();
  float top = rect().size().y - content->size().y;  // smaller content hangs from the top
  return {past(offset.x, -room.x, 0), past(offset.y, std::min(top, -room.y), room.y > 0 ? 0 : top)};
}
void Scroll::roll(float distance) {
  Vector2 room = this->room(), at = position();
  const bool down = vertical && room.y > 0;
  if (rests_every > 0) {  // a gentle push to the next resting place
    const float speed = std::copysign(3 * rests_every, distance);
    speed_ = down ? Vector2{0, speed} : Vector2{-speed, 0};
    return;
  }
  if (down) at.y = std::clamp(at.y - distance / room.y, 0.f, 1.f);
  else if (room.x > 0) at.x = std::clamp(at.x + distance / room.x, 0.f, 1.f);
  position(at);
}
void Scroll::show(const Ref<Rect>& row, double seconds) { bring(rect().center() - row->center(), seconds); }
void Scroll::begin_with(const Ref<Rect>& row, double seconds) {
  constexpr Vector2 below_the_fading{0, 40};
  bring(rect().point({0, 1}) - row->point({0, 1}) - below_the_fading, seconds);
}
void Scroll::bring(Vector2 step, double seconds) {
  const Vector2 offset = offset_of(rect(), *content) + step, room = this->room();
  Vector2 to{room.x > 0 ? std::clamp(-offset.x / room.x, 0.f, 1.f) : 0,
             room.y > 0 ? std::clamp(-offset.y / room.y, 0.f, 1.f) : 1};
  if (seconds > 0) scroll_to(this, to, seconds).real_time();
  else position(to);
}

bool Scroll::touch_down(const Touch&) {
  speed_ = {};
  return false;  // elements inside may be pressed
}
bool Scroll::touch_drag(const Touch& touch) {
  if (!draggable) return false;
  if (!held_) {
    Vector2 way = touch.at - touch.from;  // a movement across its direction is for another component
    if (!(horizontal && vertical) && (std::abs(way.x) > std::abs(way.y)) != horizontal) return false;
    kill_tweens(Ref<Object>(this));
  }
  held_ = true;
  Vector2 step = touch.moved, over = overshoot();
  if (over.x != 0) step.x *= 0.4f;
  if (over.y != 0) step.y *= 0.4f;
  place(offset_of(rect(), *content) + step);
  float frame = float(std::max(now().real_delta, 1e-3));
  speed_ = lerp(speed_, step / frame, 0.5f);
  return true;
}
void Scroll::touch_up(const Touch&) { held_ = false; }

void Scroll::late_update() {
  if (!content) return;
  float frame = float(now().real_delta);
  if (!held_ && !tweening(Ref<Object>(this))) {
    Vector2 offset = offset_of(rect(), *content), over = overshoot();
    auto settle = [&](float& at, float& speed, float over) {
      if (over != 0) at -= std::abs(over) < 0.5f ? over : over * std::min(1.f, frame * 12), speed = 0;
      else at += speed * frame, speed *= std::max(0.f, 1 - frame * 3);
      if (std::abs(speed) < (rests_every > 0 ? rests_every : 5)) speed = 0;
      if (rests_every > 0 && over == 0 && speed == 0)
        at += (std::round(at / rests_every) * rests_every - at) * std::min(1.f, frame * 10);
    };
    settle(offset.x, speed_.x, over.x);
    settle(offset.y, speed_.y, over.y);
    place(offset);
  }
  if (Vector2 now = position(); now != last_) last_ = now, changed(now);
}

// ---- tweens

Tween slide_to(const Ref<Rect>& element, Vector2 to, double seconds, Axes axes) {
  return tween(element, seconds, [=]() -> Setter {
    return [=, from = element->at()](float part) {
      Vector2 at = lerp(from, to, part), other = element->at();
      element->at({axes & x_axis ? at.x : other.x, axes & y_axis ? at.y : other.y});
    };
  });
}
Tween resize_to(const Ref<Rect>& element, Vector2 size, double seconds) {
  return tween_value(element, [=] { return element->size(); }, [=](Vector2 v) { element->size(v); }, size, seconds);
}
namespace {
template <class T>
Tween fade(const Ref<T>& what, float alpha, double seconds) {
  return tween_value(what, [=] { return what->color.a; }, [=](float a) { what->color.a = a; }, alpha, seconds);
}
template <class T>
Tween tint(const Ref<T>& what, Color color, double seconds) {
  return tween_value(what, [=] { return what->color; }, [=](Color c) { what->color = c; }, color, seconds);
}
}  // namespace
Tween fade_to(const Ref<Group>& group, float alpha, double seconds) {
  return tween_value(group, [=] { return group->alpha; }, [=](float a) { group->alpha = a; }, alpha, seconds);
}
Tween fade_to(const Ref<Picture>& picture, float alpha, double seconds) { return fade(picture, alpha, seconds); }
Tween fade_to(const Ref<Label>& label, float alpha, double seconds) { return fade(label, alpha, seconds); }
Tween tint_to(const Ref<Picture>& picture, Color color, double seconds) { return tint(picture, color, seconds); }
Tween tint_to(const Ref<Label>& label, Color color, double seconds) { return tint(label, color, seconds); }
Tween fill_to(const Ref<Picture>& picture, float part, double seconds) {
  return tween_value(picture, [=] { return picture->fill; }, [=](float v) { picture->fill = v; }, part, seconds);
}
Tween fill_to(const Ref<Bar>& bar, float part, double seconds) {
  return tween_value(bar, [=] { return bar->value; }, [=](float v) { bar->value = v; }, part, seconds);
}
Tween scroll_to(const Ref<Scroll>& scroll, Vector2 position, double seconds) {
  return tween_value(
      scroll, [=] { return scroll->position(); }, [=](Vector2 v) { scroll->position(v); }, position, seconds);
}

}  // namespace rt
