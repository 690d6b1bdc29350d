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

  void on_ball_end(const Ref<Node>& result);  // `result`: the ball's place on the score board, where the photo belongs
  static bool is_covering() { return instance && !isScreenTransitionOff; }  // or is about to cover the screen
  void OpenScreenTransition() { cover(0); }
  void CloseScreenTransition();  // uncovers the screen
  void uncover_soon();           // after a short delay, even if the caller no longer exists

  SCENE_CLASS(ScreenTransition_C)

 private:
  void created() override;
  void enabled() override;
  void late_update() override;
  void mark_as_off() { isScreenTransitionOff = true; }
  Sequence scale_strips(float to, double delay_seconds = 0);
  void play_transition_sound();
  void paint_edges();
  void roll_ball(double delay_seconds);
  void on_next_ball();
  void cover(double delay_seconds);
  void on_closed();
  void uncover();
  void take_photo();
  void take_photo_during_ball();
  void hide_snapshot() { snapshot->node().activate(false); }
  void crop_photo();
  void fly_photo_to_board();
  void remove_photo();
  Tween closeSequence, openSequence;
  Ref<Node> result_node_;
  bool is_sound_pending_ = false;  // the sound plays once per ball, even without a wait
  bool has_photo_ = false;         // the photo was already taken during the ball
  bool is_highlight_ = false;      // a boundary or a wicket
  bool shows_player_ = false;
};

}  // namespace game
