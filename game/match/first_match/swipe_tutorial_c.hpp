// A finger that shows the swipe for the next ball, repeatedly until the player does it. It uses real time, so it also
// moves while the match is paused.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class SwipeTutorial_C : public Component {
 public:
  static Ref<SwipeTutorial_C>& instance;
  static bool& isInputGiven;  // the hint is running

  Ref<Rect> swipeFinger, trail;                    // the trail runs from the start of the swipe to the finger
  Vector2 battingPlace;                            // where the hint for batting plays
  float swipeTutEndPosX = 0, swipeTutEndPosY = 0;  // of the running hint

  void PlayBowlingSwipeTutorialAnimation();  // on the card to drag
  void PlayBattingSwipeTutorialAnimation();
  void CloseTutorial();
  Vector2 shown_direction() const;  // for a finger that copies this one

  SCENE_CLASS(SwipeTutorial_C)

 protected:
  void created() override;
  void enabled() override;
  void update() override;
  void disabled() override { CloseTutorial(); }

 private:
  void start_hint(Vector2 from, Vector2 to);
  void press_finger();
  void slide_finger(double seconds);
  void slide_back(Vector2 to);
  void draw_trail();
  void aim_at_glow(Vector3 card);
  void aim_at_ring();
  void align_path(Vector2 shown, float path_scale);
  void transform_path(float path_scale, float degrees);
  Routine show_bowling();
  Routine show_batting();

  Ref<RunningRoutine> loop_;
  Tween tween, fade_, press_;
  Vector2 swipe_start_;
};

}  // namespace game
