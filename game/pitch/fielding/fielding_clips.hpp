// FieldingAnimation2: plays the clips of one fielding figure: stance, running and collecting, reactions, and a catch
// with its celebration. A catcher also ends the ball.
#pragma once
#include "engine/animation/animator.hpp"

namespace game {

class FieldingManager_C2;
class FieldingManagerNew_M;

struct FielderAnimHolder {                      // the clips; `index` selects one of several
  static ClipPtr fielderAnimations(int index);  // by the numbers of the fielder table
  static ClipPtr fielderIdleAnimations(int index);
  static ClipPtr fielderWarmUp(int index);
  static ClipPtr fielderGameoverCelebrations(int index);
  static ClipPtr fielderexitedRunHighFive(int index);
  static ClipPtr fielderStanceAnimation();
  static ClipPtr fielderClap();
  static ClipPtr fielderCelebration();
  static ClipPtr fielderHighFive();
  static ClipPtr bowlerVictory();
  static ClipPtr bowlerDefeat();
};

class FieldingAnimation2 : public Component {
 public:
  static Event<>& OnBatsmanCatchOut;  // a catcher has begun to run

  Ref<FieldingManager_C2> fieldingManager;  // of the same figure
  Ref<Animator> anim;
  Vector3 cutSceneCameraOffset{0, 1.5f, -6};
  float collectAnimationLength = 0, ball3AnimationLength = 0, reactionAnimationLength = 0;  // seconds
  static constexpr float RESET_DELAY = 0.2f, RESET_DELAY_DEFAULT_SHOT_BOWLING_CLIENT = 4, resetTimeAfterCatchOut = 4.8f;

  void Init(Ref<FieldingManager_C2> view);
  void SetFielderAnimations(int clip);
  void dive_and_miss();
  bool is_running_to_rope() const;
  void hold_ball();  // because the batters don't run
  void show_joy();
  void SetBall3FielderAnimationLength(float seconds) { ball3AnimationLength = seconds; }
  void PlayFieldersIdleAnimation(int fielder);
  void warm_up(int fielder);    // before the first ball of a practice game
  void sigh(int variant);       // after a miss by the batter
  void play_catch_and_throw();  // catches a ball and throws it on, while a player chooses
  void PlayFieldersStanceAnimation();
  void ResetAllTriggers() { anim->clear_triggers(); }
  void cancel_scheduled();  // cancels everything that the last ball had scheduled
  void PlayCollectAnimation();
  void TriggerCollectAnimation();
  void TriggerReactionAnimation();
  void PlayOtherFielderReactAnimation(Vector3 towards);  // turns in this direction and claps
  void PlayFielderCelebrationAnimation(bool hero = true);
  void PlayReactiveFielder();  // celebrates beside the catcher
  void PlayGameoverCelebrationAnimation(int fielder);
  void PlayBowlerFielderAnimation(bool hasWonMatch);
  void PlayActiveFielderHighFiveAnimation();
  float GetResetDelay() const;
  static int GetBatsmantype();  // -1: right-handed
  void ResetTimeScale();

  // called by clips
  void ResetAtBall3EndFrame();
  void ResetBowlerPosition();
  void ResetBowlerFielder();

  SCENE_CLASS(FieldingAnimation2)

 protected:
  void enabled() override;

 private:
  void HandleOnCollectAnimation();
  void HandleOnReactionAnimation();
  void OnCollectStateEnters(float clip_seconds);
  void OnReactionStateEnters();
  void Ball3AtEndFrame();
  Routine celebrate_after(float delay_seconds);
  void end_ball_after(double delay_seconds);
  void end_ball();
  bool is_catcher() const;  // this fielder takes the catch
};

class FielderStateBehaviour : public StateHook {
 public:
  int id = -1;
  Ref<FieldingManagerNew_M> fielderManagerM;  // promised: never read
  void SetId(int character);
  STATE_HOOK(FielderStateBehaviour)
};

}  // namespace game
