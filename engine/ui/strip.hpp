// Panels side by side, each as wide as the strip, which always comes to rest at one of them. A finger or code moves it.
#pragma once
#include "engine/ui/widgets.hpp"

namespace rt {

class Strip : public Widget, public Touchable {
 public:
  int first = 0;  // the number of the first panel; the panels are the node's children
  int start = 0;  // the panel that it shows first
  bool draggable = true;
  Event<int> swiped;  // the player has changed the panel; not sent after go_to

  int panel() const { return panel_; }          // where it rests or is going
  float position() const { return position_; }  // in panels: 1.5 is halfway between 1 and 2
  void go_to(int panel, bool at_once = false);
  float offset(int panel) const;  // distance from its resting place, in units

  bool touch_drag(const Touch&) override;
  void touch_up(const Touch&) override;
  float drag_from() const override { return 24; }
  SCENE_CLASS(Strip)

 private:
  void created() override { go_to(start, true); }
  void late_update() override;
  void place_panels();
  int last_panel() const { return first + int(node().child_count()) - 1; }
  int panel_ = 0;
  float position_ = 0, speed_ = 0;  // in panels, and in panels per second
  bool is_dragged_ = false;
};

}  // namespace rt
