// Ball4_C: shows the throw to the keeper.
#pragma once
#include "engine/engine.hpp"
#include "engine/tween/tween.hpp"

namespace game {

class Ball4_M;

class Ball4_C : public Component {
 public:
  static constexpr float RESET_DELAY = 0.2f, RESET_DELAY_DEFAULT_SHOT_BOWLING_CLIENT = 4;
  float throwDuration = 1.2f, currentThrowDuration = 0;
  Ease ball4Ease = Ease::linear;
  Ref<Ball4_M> ball4_M;
  Ref<Node> ball3;

  void Init(Ref<Ball4_M> logic, Ref<Node> ball);
  void SetCurrentThrowDuration(Vector3 start, Vector3 end);
  // Divides the duration: 3 for short throws, 2 for long ones, else 1.
  int GetCurrentBallCurveIndex(float distance) const;
  void StartBall4_Animation(const std::vector<Vector3>& path, Vector3 start);
  float GetResetDelay() const;
  void ResetAnimOnInningsStart();

  SCENE_CLASS(Ball4_C)

 private:
  Routine ResetAfterBall4();
  Tween ball4Tween;
};

}  // namespace game
