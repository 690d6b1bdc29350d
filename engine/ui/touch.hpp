// Touches. Mouse and finger are the same. The window and scripts send them through one function.
#pragma once
#include "engine/runtime/component.hpp"
#include "engine/runtime/time.hpp"

namespace rt {

struct Touch {
  Vector2 at;     // in interface space
  Vector2 from;   // where the touch began
  Vector2 moved;  // since the last event
  int finger = 0;
  Ref<Node> target;        // the touched element
  bool dragged = false;    // a component has taken the drag
  Vector2 pixels() const;  // `at` in screen pixels, from the lower left
};

// A component that receives touches on its element, or on elements below it that don't take them:
//    struct SwipeArea : Component, Touchable { bool touch_down(const Touch&) override; ... };
// Return true to take the touch. The component that takes the down gets the up, wherever it ends. The one that takes
// the first drag gets all others.
class Touchable {
 public:
  virtual ~Touchable() = default;
  virtual bool touch_down(const Touch&) { return false; }
  virtual bool touch_drag(const Touch&) { return false; }
  virtual void touch_up(const Touch&) {}
  virtual bool touch_click(const Touch&) { return false; }  // released where it went down, and not dragged away
  virtual void touch_enter(const Touch&) {}                 // while the finger is down
  virtual void touch_leave(const Touch&) {}
  virtual float drag_from() const { return 0; }  // distance from which a movement counts as a drag
};

Event<>& on_background_tap();  // a finger went down and up at one place, and no component took the click

enum class TouchEvent { down, drag, up };
void touch(TouchEvent event, Vector2 at, int finger = 0);
void release_touches();            // lifts all fingers, without clicks
RealTime time_since_touch();       // how long no finger has been on the screen
Ref<Node> element_at(Vector2 at);  // the frontmost one that takes touches there

Vector2 canvas_size();  // in units; it follows the shape of the screen
float canvas_scale();   // pixels per unit

}  // namespace rt
