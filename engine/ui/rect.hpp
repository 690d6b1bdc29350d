// Where an element of the interface is and how large. Units: the canvas is 1080 x 1920 at rest, y goes up, and all
// canvases share one space, in which node().position() is the element's pivot.
// A scene file writes it on the node: <node name="Score" anchor="top" at="0, -90" size="400, 120">
#pragma once
#include "engine/runtime/scene.hpp"

namespace rt {

struct Anchor {  // a point of the parent's rectangle, or a part of it along which the element stretches
  Vector2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
  constexpr bool operator==(const Anchor&) const = default;
};
bool read_value(std::string_view text, Anchor& anchor);  // "top left", "wide bottom", "fill", "0.5, 1", "0, 0, 1, 0.5"

class Rect : public Component {
 public:
  Vector2 at() const;  // of the pivot, from the anchor
  void at(Vector2 place);
  void x(float place) { at({place, at().y}); }
  void y(float place) { at({at().x, place}); }
  Vector2 home() const { return home_; }  // where its file puts it
  Vector2 size() const;                   // as it is now, stretched or not
  void size(Vector2 whole);
  Anchor anchor() const { return anchor_; }
  void anchor(Anchor anchor);  // `at` and what is added to the stretch stay as they are
  Vector2 pivot() const { return pivot_; }
  void pivot(Vector2 part);

  Vector2 point(Vector2 part) const;  // in interface space: (0, 0) bottom left, (1, 1) top right
  Vector2 center() const { return point({0.5f, 0.5f}); }
  Vector2 local(Vector2 interface_point) const;  // seen from the pivot, in the element's own units
  bool contains(Vector2 interface_point) const;
  void refresh() const;  // after its parent has changed size; layout does it in every frame

  bool free = false;  // rows and grids leave it where it is

  void fields(Fields& bind) override;

 protected:
  void created() override { refresh(); }
  void has_new_parent(bool kept_place) override;

 private:
  static const bool in_scenes_;
  struct Area {
    Vector2 size, pivot;
  };
  Area around() const;  // the parent's rectangle
  void look_up() const;
  Vector2 anchor_point(const Area& area) const;
  Anchor anchor_;
  Vector2 pivot_{0.5f, 0.5f};
  Vector2 extent_;                      // the size, less what it stretches
  mutable Vector2 at_, home_;           // of the file; later node().local.position holds the place
  mutable Vector2 anchored_to_, size_;  // as it was last placed
  mutable bool placed_ = false;
  mutable Ref<Rect> above_;  // who is around it, as long as nothing moves in the tree
  mutable Ref<Component> canvas_;
  mutable std::uint64_t looked_up_ = 0;
};

Ref<Rect> rect_of(const Ref<Node>& node);  // gives it one if it has none

}  // namespace rt
