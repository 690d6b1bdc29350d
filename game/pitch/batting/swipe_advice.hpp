// What the player could improve about their last swipe, in the words of the lessons. Empty if there is hardly anything.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

std::string swipe_advice();
std::string right_swipe_advice();  // the right way to swipe at this ball, after a wrong swipe
bool swiped_as_shown();            // nearly or exactly to the side of the ring, down the strip, or along the arrow
// Limits repeated advice: each flaw is explained once a match. Beginners get it more often, but not after two misses in
// a row.
bool should_explain_miss();

// After a miss, shows a hand that swipes the right way. If only the timing was wrong, the hand waits for a closing
// ring, which stands for the moment of release.
class BetterWay : public Component {
 public:
  Ref<Group> shown;
  Ref<Node> arrow, hand, ring;

  SCENE_CLASS(BetterWay)

 protected:
  void enabled() override;
  void update() override;

 private:
  void on_ball_missed();
  void hide();
  Vector2 swipe_direction_;
  double animation_start_ = 0;
};

}  // namespace game
