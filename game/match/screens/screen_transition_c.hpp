// The transition between two balls. The last view of a ball becomes a photo that flies to its place on the score board.
// A player who has to wait sees a curtain of seven strips. Everything runs in real time.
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
  Ref<Snapshot> snapshot;
  Ref<Node> photo;
  float startValue = 1, endValue = 0, tweenDuration = 0.2f, tweenDelay = 0.1f;

  void ball_is_over(const Ref<Node>& result);  // `result`: the ball's place on the score board, where the photo belongs
  static bool covers() { return instance && !isScreenTransitionOff; }  // or is about to cover the screen
  void OpenScreenTransition() { cover(0); }
  void CloseScreenTransition();  // uncovers the screen
  void uncover_soon();           // after a short delay, even if the caller no longer exists

  SCENE_CLASS(ScreenTransition_C)

 private:
  void created() override;
  void enabled() override;
  void late_update() override;
  void is_off() { isScreenTransitionOff = true; }
  Sequence scale_strips(float to, double later = 0);
  void sound();
  void paint_edges();
  void roll_the_ball(double later);
  void next_ball_begins();
  void cover(double later);
  void is_closed();
  void uncover();
  void take_photo();
  void keep_this_moment();
  void photo_is_taken() { snapshot->node().activate(false); }
  void cut_the_photo();
  void file_the_photo();
  void put_photo_away();
  Tween closeSequence, openSequence;
  Ref<Node> result_;
  bool is_silent_yet_ = false;  // the sound plays once per ball, even without a wait
  bool is_kept_ = false;        // the photo was already taken during the ball
  bool is_great_ = false;       // a boundary or a wicket
  bool shows_somebody_ = false;
};

}  // namespace game
