// The curtain between balls: seven strips that close over the screen and open again. It runs on real time.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ScreenTransition_C : public Component {
 public:
  static Ref<ScreenTransition_C>& instance;
  static Event<bool>& OnscreenReady;  // false: it closes; true: it opens
  static bool& isScreenTransitionOff;
  std::vector<Ref<Node>> panels;
  std::vector<Ref<Rect>> PanelRects;
  std::vector<Ref<Picture>> edges;
  Ref<Node> waitingForopponenttext, roller;
  float startValue = 1, endValue = 0, tweenDuration = 0.2f, tweenDelay = 0.1f;

  void OpenScreenTransition(double later = 0);  // covers the screen
  void CloseScreenTransition();                 // uncovers it
  void uncover_soon();                          // whatever becomes of those who have asked for it

  SCENE_CLASS(ScreenTransition_C)

 private:
  void created() override;
  void is_off() { isScreenTransitionOff = true; }
  Sequence scale_strips(float to, double later = 0);
  void sound();
  void paint_edges();
  void roll_the_ball(double later);
  Tween closeSequence, openSequence;
};

}  // namespace game
