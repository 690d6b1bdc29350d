// A floating joystick over the batting area. Its base appears under the finger, and the swipe's bearing is measured
// from there.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BattingSwipeInputHandler;

class BatsmanJoystick : public Widget, public Touchable {
 public:
  bool enableVisibility = false;
  float handleRange = 1, deadZone = 0;  // in radii of the base
  Ref<Rect> background, handle;
  Vector2 input;         // offset from the middle of the base, in radii; 0, 0 without a finger
  float swipeAngle = 0;  // of the last frame in which the finger was away from the middle

  // `handler` is notified of all touches.
  void Initialize(Ref<BattingSwipeInputHandler> handler) { handler_ = handler; }
  int GetSwipeAngle() const { return int(swipeAngle); }

  bool touch_down(const Touch& touch) override;
  bool touch_drag(const Touch& touch) override;
  void touch_up(const Touch& touch) override;

  // ---- promised: the game itself calls none of these
  float Horizontal() const { return input.x; }
  float Vertical() const { return input.y; }
  Vector2 Direction() const { return input; }

  SCENE_CLASS(BatsmanJoystick)

 protected:
  void started() override;
  void update() override;

 private:
  void follow(const Touch& touch);
  Ref<BattingSwipeInputHandler> handler_;
};

}  // namespace game
