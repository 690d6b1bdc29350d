// The ball of an innings' card flies towards the player and fills the screen while the curtain closes and opens behind
// it. Then it flies into the bowler's hand. This leads from the introduction straight onto the pitch.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BallOntoPitch : public Component {
 public:
  void fly_from_card(const Ref<Node>& card_ball);  // begins where that ball is
  SCENE_CLASS(BallOntoPitch)

 protected:
  void enabled() override;
  void disabled() override;

 private:
  void show(bool shown);
  void on_both_ready() { both_ready_ = true; }  // the curtain opens from now on
  Routine run_transition();
  bool both_ready_ = false;
  bool hides_bowlers_ball_ = false;  // the bowler's own ball is hidden
};

}  // namespace game
