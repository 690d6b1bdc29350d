// The first ball of an innings, on its card: one team's player bowls to the other's. The local player's team always
// does well: it hits the ball over the viewers' heads, or bowls the rival out.
#pragma once
#include "engine/engine.hpp"
#include "game/match/screens/first_batsman.hpp"

namespace game {

class FirstBall : public Component {
 public:
  void play(const Ref<FirstBatsman>& own, const Ref<FirstBatsman>& rival, bool player_bats);
  void stop();
  SCENE_CLASS(FirstBall)

 protected:
  void disabled() override { stop(); }

 private:
  Routine repeat_ball(Ref<FirstBatsman> bowler, Ref<FirstBatsman> batter, bool is_hit);
  Routine bounce_on_head(Ref<FirstBatsman> loser);
  Routine animate(double seconds, std::function<void(float part)> step);
};

}  // namespace game
