#include "engine/ui/rect.hpp"

#include "engine/ui/notch.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

const bool Rect::in_scenes_ = scene_class("Rect", &type_of<Rect>, &make_component<Rect>);

void Rect::fields(Fields& bind) {
  if (placed_) at_ = at();  // a copy begins where this one is now
  bind("at, size, anchor, pivot, free", at_, extent_, anchor_, pivot_, free);
}

bool read_value(std::string_view text, Anchor& anchor) {
  std::vector<float> numbers;
  if (read_value(text, numbers) && !numbers.empty()) {
    if (numbers.size() == 2) return anchor = {{numbers[0], numbers[1]}, {numbers[0], numbers[1]}}, true;
    if (numbers.size() == 4) return anchor = {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}}, true;
    return false;
  }
  anchor = {};
  for (auto word : split(text, ' ')) {
    if (word == "left") anchor.min.x = anchor.max.x = 0;
    else if (word == "right") anchor.min.x = anchor.max.x = 1;
    else if (word == "bottom") anchor.min.y = anchor.max.y = 0;
    else if (word == "top") anchor.min.y = anchor.max.y = 1;
    else if (word == "wide") anchor.min.x = 0, anchor.max.x = 1;
    else if (word == "high") anchor.min.y = 0, anchor.max.y = 1;
    else if (word == "fill") anchor = {{0, 0}, {1, 1}};
    else if (word != "middle") return false;
  }
  return true;
}

void Rect::look_up() const {
  if (std::exchange(looked_up_, detail::tree_changes) == detail::tree_changes) return;
  const auto above = node().parent();
  above_ = above ? above->get<Rect>() : Ref<Rect>();
  canvas_ = above ? above->get<Canvas>() : Ref<Canvas>();
}
Rect::Area Rect::around() const {
  look_up();
  if (const Rect* rect = above_.get()) return {rect->size(), rect->pivot_};
  const auto* canvas = static_cast<const Canvas*>(canvas_.get());
  if (canvas && canvas->in_world) return {};
  return {canvas_size(), {0, 0}};  // the lower left of the screen is the origin of interface space
}
// What the notch takes from an element that is anchored to the upper edge of the canvas.
static float lost_above(const Anchor& anchor, Vector2 extent, Vector2 around) {
  const bool backdrop = anchor.min.y < 1 && extent.y >= 0;
  if (anchor.max.y < 1 || backdrop || std::abs(around.y - canvas_size().y) > 1) return 0;
  return notch();
}

Vector2 Rect::anchor_point(const Area& area) const {
  Vector2 part = anchor_.min + (anchor_.max - anchor_.min) * pivot_;
  Vector2 point = (part - area.pivot) * area.size;
  point.y -= lost_above(anchor_, extent_, area.size) * (anchor_.min.y < 1 ? pivot_.y : 1);
  return point;
}

void Rect::refresh() const {
  Area area = around();
  Vector2 anchored = anchor_point(area);
  auto& place = node().local.position;
  Vector2 step = placed_ ? anchored - anchored_to_ : anchored + at_;
  if (!placed_) place = {}, home_ = at_;
  place.x += step.x, place.y += step.y;
  anchored_to_ = anchored, placed_ = true;
  size_ = area.size * (anchor_.max - anchor_.min) + extent_;
  if (anchor_.min.y < 1) size_.y -= lost_above(anchor_, extent_, area.size);
}
void Rect::has_new_parent(bool kept_place) {
  if (kept_place && placed_) anchored_to_ = anchor_point(around());
  refresh();
}

Vector2 Rect::at() const {
  refresh();
  return Vector2{node().local.position.x, node().local.position.y} - anchored_to_;
}
void Rect::at(Vector2 place) {
  refresh();
  node().local.position.x = anchored_to_.x + place.x;
  node().local.position.y = anchored_to_.y + place.y;
}
Vector2 Rect::size() const {
  refresh();
  return size_;
}
void Rect::size(Vector2 whole) {
  extent_ += whole - size();
  refresh();
}
void Rect::anchor(Anchor anchor) {
  refresh();
  anchor_ = anchor;
  refresh();
}
void Rect::pivot(Vector2 part) {
  refresh();
  pivot_ = part;
  refresh();
}

Vector2 Rect::point(Vector2 part) const {
  Vector2 own = (part - pivot_) * size();
  Vector3 there = node().matrix().point({own.x, own.y, 0});
  return {there.x, there.y};
}
Vector2 Rect::local(Vector2 interface_point) const {
  refresh();
  Vector3 own = node().matrix().inverse().point({interface_point.x, interface_point.y, 0});
  return {own.x, own.y};
}
bool Rect::contains(Vector2 interface_point) const {
  const Matrix m = node().matrix();
  if (m.right.x * m.up.y == m.right.y * m.up.x) return false;  // shrunk to nothing, so it can't be touched
  Vector2 size = this->size(), from_corner = local(interface_point) + pivot_ * size;
  return from_corner.x >= 0 && from_corner.y >= 0 && from_corner.x <= size.x && from_corner.y <= size.y;
}

Ref<Rect> rect_of(const Ref<Node>& node) {
  auto rect = node->get<Rect>();
  return rect ? rect : node->add<Rect>();
}

}  // namespace rt
