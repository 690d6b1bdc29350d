// Position and size of an interface element. The canvas is 1080 x 1920 units at rest, and y goes up. All canvases share
// one space, in which node().position() is the element's pivot. A scene file writes all this on the node:
//    <node name="Score" anchor="top" at="0, -90" size="400, 120">
#pragma once
#include "engine/runtime/scene.hpp"

namespace rt {

struct Anchor {  // a point in the parent's rectangle, or a part of it along which the element stretches
  Vector2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
  constexpr bool operator==(const Anchor&) const = default;
};
bool read_value(std::string_view text, Anchor& anchor);  // "top left", "wide bottom", "fill", "0.5, 1", "0, 0, 1, 0.5"

class Rect : public Component {
 public:
  Vector2 at() const;  // position of the pivot, relative to the anchor
  void at(Vector2 new_position);
  void x(float place) { at({place, at().y}); }
  void y(float place) { at({at().x, place}); }
  Vector2 initial_position() const { return initial_position_; }  // its position in the file
  Vector2 size() const;                                           // the present size, stretched or not
  void size(Vector2 new_size);
  Anchor anchor() const { return anchor_; }
  void anchor(Anchor anchor);  // keeps `at`, and what is added to the stretch
  Vector2 pivot() const { return pivot_; }
  void pivot(Vector2 fraction);

  Vector2 point(Vector2 fraction) const;  // in interface space: (0, 0) bottom left, (1, 1) top right
  Vector2 center() const { return point({0.5f, 0.5f}); }
  Vector2 local(Vector2 interface_point) const;  // relative to the pivot, in the element's own units
  bool contains(Vector2 interface_point) const;
  void refresh() const;  // after its parent has changed size; layout does it in every frame

  bool free = false;  // rows and grids leave it where it is

  void fields(Fields& bind) override;

 protected:
  void created() override { refresh(); }
  void parent_changed(bool kept_place) override;

 private:
  static const bool in_scenes_;
  struct Area {
    Vector2 size, pivot;
  };
  Area parent_area() const;
  void find_parent_rect() const;
  Vector2 anchor_point(const Area& area) const;
  Anchor anchor_;
  Vector2 pivot_{0.5f, 0.5f};
  Vector2 extent_;                            // the size without the stretched part
  mutable Vector2 at_, initial_position_;     // from the file; later node().local.position holds the position
  mutable Vector2 last_anchor_point_, size_;  // when it was last placed
  mutable bool placed_ = false;
  mutable Ref<Rect> parent_rect_;  // its surroundings, valid until the tree changes
  mutable Ref<Component> parent_canvas_;
  mutable std::uint64_t searched_tree_version_ = 0;
};

Ref<Rect> rect_of(const Ref<Node>& node);  // adds one if there is none

}  // namespace rt
