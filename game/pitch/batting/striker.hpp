// BatsmanController2: the figure of the striker: stance, strokes timed to meet the ball, steps across the crease, and
// reactions to a run, a wicket or the end of the match. It makes no decisions.
#pragma once
#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/tween/tween.hpp"
#include "game/core/people/figure.hpp"
#include "game/pitch/batting/batsman_anim_holder.hpp"
#include "game/pitch/batting/right_shots.hpp"
#include "game/pitch/batting/run_between_wickets.hpp"
#include "game/pitch/batting/shot_clips.hpp"
#include "game/pitch/stadium/player_indicator.hpp"

namespace game {

class BatsmanController2 : public Component {
 public:
  static Ref<BatsmanController2>& instance;
  static Event<>& OnPlayerMovementComplete;  // a step across the crease has ended

  static constexpr const char* STATE_SHOT = "1_11_0_1";  // slots whose clips are replaced
  static constexpr const char* STATE_VICTORY = "84_Batsman_Victory";
  static constexpr float playerMovementAnimduration = 0.16f;

  Ref<Animator> anim, animBat, animHelmet;
  Ref<Node> batsmanHips, playerIndicatorParent;
  Ref<RunBetweenWickets> run;
  BatsmanAnimHolder batsmanAnimHolder;

  int shotSectorIndex = 0, timingWindowIndex = 0;
  int deliveryResult = -1;

  void Init();
  void SetSelectedDelivery(const std::string&, const std::string&) {}
  void SetSelectedShotSector(int sectorIndex) { shotSectorIndex = sectorIndex; }
  void SetSelectedTimingWindow(int index) { timingWindowIndex = index; }
  void SetShotTimingWindowOnClient(int timingWindow) { timingWindowIndex = timingWindow; }
  void SetSelectedShotTimingWindow(bool hasPlayedDummyShot, float battingSwipeTime, float swipeDistance);
  void set_timing_from_ball();  // for scenes without a timing bar
  int GetSelectedTimingWindow() const;
  OutType GetOutType() const;
  void AssignRunningEndPositionDependsOnBowlerRP();
  void PlayBatsmanShotAnimation(int selectedShotSector, int timingWindow);
  void PlayBatsmanMissShotAnimation();
  void PlayBatsmanShotAnimationForIntro(int sector);         // without a ball
  void PlayBatsmanShotAnimationForTimmingIntro(int sector);  // a miss, while the ball is held in the air
  void CheckForShotFollowAnimation(int result);
  void walk_off(Vector3 from, float yaw);          // the striker is out, and walks past the celebrating fielders
  void walk_off_at_once(Vector3 from, float yaw);  // the same, already on the way
  void PLayRunningAnimation();
  void ResetToIdleAnimation();
  void ResetAnimOnTimingIntroBatting();  // resets position and state, but starts no animation
  void ResetAnimOnInningsStart() { ResetToIdleAnimation(); }
  void UpdateBatsmanPosition(int positionIndex);
  void StopIndicatorAnimation();
  void TurnOFFBatsman() { show_figure(node(), false); }  // hides the figure only: it still ends its balls
  void TurnONBatsman() { show_figure(node(), true); }
  void PlayMatchEndGameAnimation(bool hasMatchWon);

  // called by clips
  void DeterminePlayerIndicator();
  void PrepareForNewDelivery();
  void OnCutSceneCameraAnimationCompleted() { ResetToIdleAnimation(); }

  Vector3 show_joy();  // until the next ball; returns where the striker stands
  Vector3 show_disappointment();

  ShotClip stroke() const;

  void OnStateEnter(Animator& animator, const StateInfo& state, int layer);
  void OnStateExit(Animator& animator, const StateInfo& state, int layer);

  SCENE_CLASS(BatsmanController2)

  // Seconds until the bat has passed the contact point; 0 if it has, or if there is no stroke.
  double seconds_until_bat_passed() const;

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void update() override;

 private:
  void EventReceivedBothReadyDelivery();
  void on_ball_missed();
  void play_mishap();
  void stand_at_stroke_end();
  void EventBall2AnimationAtStumpsFrame();
  void EventOnMovePlayerToLeft(const int& position);
  void EventOnMovePlayerToRight(const int& position);
  void EventOnBatsmanPositionRecieved(const int& position);
  void OnBatsmanCatchOut();
  void play_out_reaction();
  void place_figure(Vector3 from, float yaw);
  void play_walk_off();
  void ResetAfterBowled();

  void play(std::string_view trigger, float speed = 1);
  void set_clips(std::string_view slot, const std::string& clip);
  void set_speed(float speed);
  void face_bowler();  // a left-hander is the mirrored right-handed figure
  void AssignCorrectShot();
  void set_stroke_clips(int clip);
  int GetShotValueByBall3Level() const;
  float GetBatsmanSpeed(float default_speed, float max_speed) const;
  void step_to(int position, bool left);
  Vector3 stand_beside_stumps();
  void reset_run();
  void OnRunComplete();

  Vector3 startPosition, strikerStartPoint, StrikerEndPoint;
  void store_last_ball();
  void play_gesture();
  void end_gesture();
  void lift_bat();                                                                       // at the release of the ball
  bool is_awaiting_ball() const { return anim->is_in("Idle") || anim->is_in("Ready"); }  // no stroke has been played
  struct {
    int striker = -1, result = 0;
  } last_ball_;
  Placement batsmanHipsPositionOnStart;
  // Of the hips. Saved because they already follow the next clip when the stroke's state ends.
  std::optional<Vector3> stroke_end_position_;
  int miss_count_ = 0, single_count_ = 0, boundary_count_ = 0;  // counters that vary the reactions
  bool recheckBatsmanSpeed = false;
  float batsmanFrameRationValue = -1;  // when the bat meets the ball, as a fraction of the stroke's clip
  int currentPositionIndexForBowler = 0;
  bool canStartRun = false;
  Tween step_tween;
  Ref<PlayerIndicator> indicator;
};

class BatsmanStateBehaviour : public StateHook {  // forwards the events of the body's animator
 public:
  void Init(Ref<BatsmanController2> batsman) { batsman_ = batsman; }
  void on_enter(Animator& animator, const StateInfo& state) override {
    if (batsman_) batsman_->OnStateEnter(animator, state, state.layer);
  }
  void on_exit(Animator& animator, const StateInfo& state) override {
    if (batsman_) batsman_->OnStateExit(animator, state, state.layer);
  }
  STATE_HOOK(BatsmanStateBehaviour)

 private:
  Ref<BatsmanController2> batsman_;
};

}  // namespace game
