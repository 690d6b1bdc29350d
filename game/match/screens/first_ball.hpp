// The first ball of an innings, on its card: one team's player bowls to the other's. The local player's team always
// does well: it hits the ball over the viewers' heads, or bowls the rival out.
#pragma once
#include "engine/engine.hpp"
#include "game/match/screens/first_batsman.hpp"

namespace game {

class FirstBall : public Component {
 public:
  void play(const Ref<FirstBatsman>& players, const Ref<FirstBatsman>& rival, bool player_bats);
  void stop();
  SCENE_CLASS(FirstBall)

 protected:
  void disabled() override { stop(); }

 private:
  Routine again_and_again(Ref<FirstBatsman> bowler, Ref<FirstBatsman> batter, bool hits);
  Routine hops_on(Ref<FirstBatsman> loser);
  Routine fly(double seconds, std::function<void(float part)> way);
};

}  // namespace game
