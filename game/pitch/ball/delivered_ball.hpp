// Ball2Controller2_C: the delivered ball, from the bowler's hand to the bat, the stumps or the keeper. It plays the
// flight of the selected delivery. The frames of that flight are the clock for all actors.
#pragma once
#include "engine/animation/animator.hpp"
#include "engine/render/render.hpp"
#include "game/core/event_bus.hpp"

namespace game {

// The flights as clips, created on first use.
struct DelivAnimHolder {
  ClipPtr clip(int index) const;  // by position in Ball2Data::animList
};

class Ball2Controller2_C : public Component {
 public:
  static Ref<Ball2Controller2_C>& instance;

  DelivAnimHolder delivAnimHolderMaster;
  Ref<Animator> ball2Anim;  // on the ball
  Ref<Node> ball2;
  Ref<Trail> ball2Trail;
  Ref<MeshRenderer> ball2Material;
  std::string normalBall = "ball", superBall = "ball_special";  // meshes and materials

  float resetSpeedSpin = 1.1f, resetSpeedFast = 1.4f, resetSpeedMedium = 1.25f;
  float currentSpeed = 1;  // for the type of delivery, without the bowler's quickness
  float contactFrameDuration = 1.33f;
  float contactToKeeperFrameDuration = 0.7f;
  int contactFrameNumber = 40, totalFrameNumber = 95;
  float normalizedElapsedTime = 0.5f;  // when the present shot was played

  Event<> at_release, at_stumps;  // for lessons: the ball is released; it passes the stumps

  void Init();
  void ResetAnimOnInningsStart() { ResetToIdle(); }
  void GetReadyForBpSelection();
  void SetPlayerInputs();
  void PlayDeliveryAnimation(Vector3 hand);
  void ResetToIdle();
  void ResetScale() {}
  void UnhideBall(bool status) { ball2->activate(status); }
  void EnableTrail(bool status);
  void SetBall2Texture();
  void show_super_ball();  // lasts until the next ball
  void pause();            // stops the ball in the air
  void resume();           // continues after pause()
  bool is_paused() const { return paused_speed_ > 0; }

  // Valid during the flight. Times are in seconds at the present speed.
  float GetNormalizedElapsedTime() const;  // 0 at the release, 1 at the bat, then 0.95
  float GetTotalTimeTillCp() const;
  // In the world. The ball itself may be a metre away from it, since it moves that far between two frames.
  Vector3 contact_point() const;
  float GetTimeTillContactPoint() const { return (1 - GetNormalizedElapsedTime()) * GetTotalTimeTillCp(); }
  float GetAdjustedContactToKeeperFrameDuration();
  void SetTimingWindowNormalizedElapsedTime(float time) { normalizedElapsedTime = time; }

  // Frames of the flight.
  void AtContactFrame();
  void AtStumpFrame();
  void AtKeeperFrame();

  // ---- promised: the game itself calls none of these
  void TriggerKeeperAnimation() {}  // the keeper starts the catch at the contact frame
  float GetTimingWindowNormalizedElapsedTime() const { return normalizedElapsedTime; }

  SCENE_CLASS(Ball2Controller2_C)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void EventOnReceivedDeliverySelected(const Payload& message);
  void ReceivedSpeedFactorSelected(const Texts& message);
  void EventBall2AnimationAtContactFrame();
  void AssignDeliveryAnimation();
  void SetDelivSpeedBasedOnDeliveryType();
  void SetDeliveryDuration(int speedFactorWindow);
  void SetBall2TextureOnBattingClient(const Texts& message);
  void hide() { UnhideBall(false); }
  float paused_speed_ = 0;
};

struct Ball2AnimEvents : Component {  // on the animated ball, whose clips call these functions
  void AtContactFrame() { Ball2Controller2_C::instance->AtContactFrame(); }
  void AtStumpFrame() { Ball2Controller2_C::instance->AtStumpFrame(); }
  void AtKeeperFrame() { Ball2Controller2_C::instance->AtKeeperFrame(); }
  SCENE_CLASS(Ball2AnimEvents)
};

}  // namespace game
