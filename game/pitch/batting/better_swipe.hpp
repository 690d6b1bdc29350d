// What the player could have done better with his last swipe, in the words of the lessons. None: hardly anything.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

std::string better_swipe();
std::string right_way();  // of a swipe at this ball, after a wrong one
// Who is told the same after each miss hears no more, and has no fun: once a match for each flaw. A newcomer needs it
// more often, yet not the same after two misses running.
bool explains_miss();

// Who has missed sees a hand that swipes the right way; if only the moment was wrong, as soon as the ring has closed
// that tells when the ball leaves the bowler's hand.
class BetterWay : public Component {
 public:
  Ref<Group> shown;
  Ref<Node> arrow, hand, ring;

  SCENE_CLASS(BetterWay)

 protected:
  void enabled() override;
  void update() override;

 private:
  void ball_is_missed();
  void end();
  Vector2 way_;
  double since_ = 0;
};

}  // namespace game
