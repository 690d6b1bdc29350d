/*
 * Places elements relative to an anchor point in their parent's rectangle. refresh() moves the
 * node only by as much as that point has moved since the last time, so movement from elsewhere,
 * such as an animation, is kept. It asks the parent for its size, which refreshes the parent
 * first, and so on upwards. Setters refresh before a change to settle the old state, and again
 * after it.
 */
#include "engine/ui/rect.hpp"

#include "engine/ui/notch.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

const bool Rect::in_scenes_ = register_scene_class("Rect", &type_of<Rect>, &make_component<Rect>);

void Rect::fields(Fields& bind) {
  if (placed_) at_ = at();  // a copy begins where this one is now
  bind("at, size, anchor, pivot, free", at_, extent_, anchor_, pivot_, free);
}

bool read_value(std::string_view text, Anchor& anchor) {
  std::vector<float> numbers;
  if (read_value(text, numbers) && !numbers.empty()) {
    if (numbers.size() == 2) {
      anchor = {{numbers[0], numbers[1]}, {numbers[0], numbers[1]}};
      return true;
    }
    if (numbers.size() == 4) {
      anchor = {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
      return true;
    }
    return false;
  }
  // Starts in the middle, and a word changes only its own axis: "wide bottom" gives (0, 0) to (1,
  // 0).
  anchor = {};
  for (auto word : split(text, ' ')) {
    if (word == "left") {
      anchor.min.x = anchor.max.x = 0;
    } else if (word == "right") {
      anchor.min.x = anchor.max.x = 1;
    } else if (word == "bottom") {
      anchor.min.y = anchor.max.y = 0;
    } else if (word == "top") {
      anchor.min.y = anchor.max.y = 1;
    } else if (word == "wide") {
      anchor.min.x = 0;
      anchor.max.x = 1;
    } else if (word == "high") {
      anchor.min.y = 0;
      anchor.max.y = 1;
    } else if (word == "fill") {
      anchor = {{0, 0}, {1, 1}};
    } else if (word != "middle") {
      return false;
    }
  }
  return true;
}

void Rect::find_parent_rect() const {
  if (std::exchange(searched_tree_version_, detail::tree_version) == detail::tree_version) return;
  const auto parent_node = node().parent();
  parent_rect_ = parent_node ? parent_node->get<Rect>() : Ref<Rect>();
  parent_canvas_ = parent_node ? parent_node->get<Canvas>() : Ref<Canvas>();
}
Rect::Area Rect::parent_area() const {
  find_parent_rect();
  if (const Rect* rect = parent_rect_.get()) return {rect->size(), rect->pivot_};
  const auto* canvas = static_cast<const Canvas*>(parent_canvas_.get());
  // An area without size: all anchors fall on the canvas' origin, and stretching adds nothing.
  if (canvas && canvas->in_world) return {};
  return {canvas_size(), {0, 0}};  // the lower left of the screen is the origin of interface space
}
// What the notch takes from an element that is anchored to the upper edge of the canvas.
static float notch_overlap(const Anchor& anchor, Vector2 extent, Vector2 parent_size) {
  // An element that "fill" stretches with a size of "0, 0" continues behind the notch; with "0,
  // -200" it ends below it.
  const bool backdrop = anchor.min.y < 1 && extent.y >= 0;
  if (anchor.max.y < 1 || backdrop || std::abs(parent_size.y - canvas_size().y) > 1) return 0;
  return notch_height();
}

Vector2 Rect::anchor_point(const Area& area) const {
  Vector2 fraction = anchor_.min + (anchor_.max - anchor_.min) * pivot_;
  Vector2 point = (fraction - area.pivot) * area.size;
  // A stretched element loses height at its top only. With a notch of 80 and a pivot of 0.5 the
  // pivot sinks by 40, so the lower edge stays. One anchored to the upper edge itself moves down
  // by all 80.
  point.y -= notch_overlap(anchor_, extent_, area.size) * (anchor_.min.y < 1 ? pivot_.y : 1);
  return point;
}

void Rect::refresh() const {
  Area area = parent_area();
  Vector2 new_anchor_point = anchor_point(area);
  auto& position = node().local.position;
  Vector2 step = placed_ ? new_anchor_point - last_anchor_point_ : new_anchor_point + at_;
  if (!placed_) {
    position = {};
    initial_position_ = at_;
  }
  position.x += step.x;
  position.y += step.y;
  last_anchor_point_ = new_anchor_point;
  placed_ = true;
  size_ = area.size * (anchor_.max - anchor_.min) + extent_;
  if (anchor_.min.y < 1) size_.y -= notch_overlap(anchor_, extent_, area.size);
}
void Rect::parent_changed(bool kept_place) {
  // The node stays where it is under its new parent, so the new anchor point is noted without a
  // step. Otherwise refresh() would move it by the distance between the two.
  if (kept_place && placed_) last_anchor_point_ = anchor_point(parent_area());
  refresh();
}

Vector2 Rect::at() const {
  refresh();
  return Vector2{node().local.position.x, node().local.position.y} - last_anchor_point_;
}
void Rect::at(Vector2 new_position) {
  refresh();
  node().local.position.x = last_anchor_point_.x + new_position.x;
  node().local.position.y = last_anchor_point_.y + new_position.y;
}
Vector2 Rect::size() const {
  refresh();
  return size_;
}
void Rect::size(Vector2 new_size) {
  // Only the unstretched part changes: an element stretched over 1000 and set to 900 stays 100
  // narrower than its parent when that grows.
  extent_ += new_size - size();
  refresh();
}
void Rect::anchor(Anchor anchor) {
  // Settles last_anchor_point_ for the old anchor, so the second call moves the node by just the
  // difference and at() stays the same.
  refresh();
  anchor_ = anchor;
  refresh();
}
void Rect::pivot(Vector2 fraction) {
  refresh();
  pivot_ = fraction;
  refresh();
}

Vector2 Rect::point(Vector2 fraction) const {
  Vector2 local_point = (fraction - pivot_) * size();
  Vector3 world_point = node().matrix().point({local_point.x, local_point.y, 0});
  return {world_point.x, world_point.y};
}
Vector2 Rect::local(Vector2 interface_point) const {
  refresh();
  Vector3 local_point = node().matrix().inverse().point({interface_point.x, interface_point.y, 0});
  return {local_point.x, local_point.y};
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
