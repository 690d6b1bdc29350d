// Touches. Mouse and finger are the same; the window and scripts bring them in through one function.
#pragma once
#include "engine/runtime/component.hpp"
#include "engine/runtime/time.hpp"

namespace rt {

struct Touch {
  Vector2 at;     // interface space
  Vector2 from;   // where it came down
  Vector2 moved;  // since the last event
  int finger = 0;
  Ref<Node> target;        // the element that was touched
  bool dragged = false;    // somebody took the drag
  Vector2 pixels() const;  // `at` in pixels of the screen, from its lower left
};

// A component that hears of touches on its element, or on elements below it that let them through:
//   struct SwipeArea : Component, Touchable { bool touch_down(const Touch&) override; ... };
// True takes the touch. Who takes the down gets the up, wherever it ends; who takes the first drag gets all others.
class Touchable {
 public:
  virtual ~Touchable() = default;
  virtual bool touch_down(const Touch&) { return false; }
  virtual bool touch_drag(const Touch&) { return false; }
  virtual void touch_up(const Touch&) {}
  virtual bool touch_click(const Touch&) { return false; }  // came up where it went down, and wasn't dragged away
  virtual void touch_enter(const Touch&) {}                 // while down
  virtual void touch_leave(const Touch&) {}
  virtual float drag_from() const { return 0; }  // so far it must move before it is a drag for this one
};

Event<>& tapped_nothing();  // a finger came down and up again at one place, and nobody there took the click

enum class TouchEvent { down, drag, up };
void touch(TouchEvent what, Vector2 at, int finger = 0);
void drop_touches();               // all fingers are lifted, without clicks
Real untouched();                  // for so long no finger has been on the screen
Ref<Node> element_at(Vector2 at);  // the foremost one that takes touches there

Vector2 canvas_size();  // in units: follows the shape of the screen
float canvas_scale();   // pixels a unit

}  // namespace rt
