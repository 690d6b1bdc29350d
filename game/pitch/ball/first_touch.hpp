// BallColliderDetect, on the delivered ball: its first contact, and the sparks, shakes and fireworks of a hit.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/render/volume.hpp"
#include "game/core/event_bus.hpp"

namespace game {

class BallColliderDetect : public Component {
 public:
  static Ref<BallColliderDetect>& instance;
  static Event<>& OnBatsmanMissBall;
  static Event<>& BallHitBatCallback;

  Ref<Node> ballBatCollisionDetector, shotMissDetector;  // one of them waits in the ball's path
  Ref<ParticleSystem> bounceEffect;
  std::vector<Ref<ParticleSystem>> ballBatEffect, sixEffect, fourEffect;
  std::vector<Ref<ParticleSystem>> edgeEffect;                      // for an edge to the keeper or onto the stumps
  std::vector<Ref<ParticleSystem>> soft_from_near, hard_from_near;  // for the replay from close up
  Ref<Node> ballBatEffectHolder;
  bool awaitingFirstCollision = false, hasBallHitBat = false;
  int deliverySpeedWindow = 0;
  Vector3 bounceEffectScaleAtStart{0.1f, 0.1f, 0.1f};

  void Init();       // attaches this to the delivered ball
  void StartIdle();  // waits for the first contact of the next ball
  void RepositionBallBatCollisionDetector();
  void ActivateDeactivateBallBatCollider(bool status);
  void OnBallHitBat() { BallHitBatCallback(); }
  void PlayParticleEffects();
  void is_seen_from_near(double until_they_meet);

  // ---- promised: the game itself calls none of these
  void SetDeliverySpeed(int speedWindow) { deliverySpeedWindow = speedWindow; }

  SCENE_CLASS(BallColliderDetect)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void OnRecievedSpeedFactor(const Texts& message);
  void touched(Volume& other);
  void big_hit(int result);
  void meet_again();
  using Sparks = std::vector<Ref<ParticleSystem>>;
  void play_both(const Sparks& at_contact, const Sparks& from_near);
  const Sparks* from_near_ = nullptr;  // null for a wrong shot
  void stadium_bursts();
};

}  // namespace game
