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
  bool awaitingFirstCollision = false, hasBallHitBat = false;  // promised: hasBallHitBat is never read
  int deliverySpeedWindow = 0;
  Vector3 bounceEffectScaleAtStart{0.1f, 0.1f, 0.1f};

  void Init();       // attaches this to the delivered ball
  void StartIdle();  // waits for the first contact of the next ball
  void RepositionBallBatCollisionDetector();
  void ActivateDeactivateBallBatCollider(bool status);
  void OnBallHitBat() { BallHitBatCallback(); }
  void PlayParticleEffects();
  void replay_in_close_up(double seconds_to_contact);

  // ---- promised: the game itself calls none of these
  void SetDeliverySpeed(int speedWindow) { deliverySpeedWindow = speedWindow; }

  SCENE_CLASS(BallColliderDetect)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void OnRecievedSpeedFactor(const Texts& message);
  void on_touch(Volume& other);
  void show_big_hit(int result);
  void replay_contact_effect();
  using Sparks = std::vector<Ref<ParticleSystem>>;
  void play_hit_effect(const Sparks& at_contact, const Sparks& close_up);
  const Sparks* close_up_effect_ = nullptr;  // null for a wrong shot
  void play_stadium_effect();
};

}  // namespace game
