// The ball of an innings' card comes down on who watches and fills his screen, while the curtain closes and opens
// behind it; then it flies on into the bowler's hand. So the show leads straight onto the pitch.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BallOntoPitch : public Component {
 public:
  void come_down(const Ref<Node>& last_seen);  // the card's ball
  SCENE_CLASS(BallOntoPitch)

 protected:
  void enabled() override;
  void disabled() override;

 private:
  void all_are_ready() { are_ready_ = true; }  // from now on the curtain opens
  Routine lead_on();
  bool are_ready_ = false;
  bool hides_his_ = false;  // the bowler's ball
};

}  // namespace game
