// The countdown ring: a picture that empties or fills at constant speed.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class GameTimer_M;

class GameTimer_C : public Component {
 public:
  Ref<Picture> fill;
  bool reverse = false;  // fills instead of emptying
  Ref<GameTimer_M> gameTimer_M;

  void Init(Ref<GameTimer_M> logic);
  void SetLimits();
  void StartNewCountdown(float seconds) { StartAnimation(seconds); }
  void StartAnimation(float seconds);  // restarts a running countdown
  void ResetFill();

  SCENE_CLASS(GameTimer_C)

 private:
  void created() override { SetLimits(); }
  Tween tweener;
  float resetFill = 1, destinationFill = 0;
};

}  // namespace game
