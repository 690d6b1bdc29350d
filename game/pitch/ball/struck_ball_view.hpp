// Ball3Controller_C: shows the struck ball. It plays the flight that the rules chose, and ends the delivery after it.
#pragma once
#include "engine/animation/animator.hpp"
#include "engine/render/effects.hpp"

namespace game {

class Ball3Controller_C : public Component {
 public:
  static Event<>& onForcedOut;  // an edge has reached the keeper

  Ref<Node> ball;         // mirrored for a left-hander
  Ref<Node> ball3Object;  // moved by the clip
  Ref<ParticleSystem> trailEffect;
  Ref<Animator> anim;

  void Init();
  void ResetParentTransformValues();
  void UnhideBall(bool status);
  void EnableTrail(bool status);
  void StartBall3Animation(float duration);
  void StartForcedOutBall3Animation(float duration);
  void StopFlight();

  SCENE_CLASS(Ball3Controller_C)

 protected:
  void enabled() override;

 private:
  void EventBall3AnimationAtEndFrame();
  void ShowTrailEffect();
  void choose_landing();
  Routine ShowTrailWithDelay();
  void OnCompleteForcedOut();
  void DisableBall3OnCallbackComplete();
  Ref<Trail> trail;
};

class Ball3AnimEvents : public Component {  // on the animated node; receives the last frame of a flight
 public:
  void Ball3AtEndFrame();
  SCENE_CLASS(Ball3AnimEvents)
};

}  // namespace game
