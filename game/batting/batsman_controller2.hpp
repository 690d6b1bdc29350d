// The striker on the field: stance, strokes timed so that bat meets ball, steps across the crease, runs, and how he takes
// being out or the end of the match. He decides nothing.
#pragma once
#include "engine/animation/animator.hpp"
#include "game/batting/batsman_anim_holder.hpp"
#include "game/batting/characters_batting_data.hpp"

class BatsmanController2 : public Component {
 public:
  static inline Ref<BatsmanController2>& instance = initially();
  static inline Event<>& OnPlayerMovementComplete = initially();  // a step across the crease has ended

  Ref<Animator> anim, animBat, animHelmet;
  Ref<Node> batsmanHips, playerIndicatorParent;
  BatsmanAnimHolder batsmanAnimHolder;

  int shotSectorIndex = 0, timingWindowIndex = 0;
  int deliveryResult = -1;
  int runCount = 0;  // legs begun

  void Init();
  void SetSelectedDelivery(const std::string&, const std::string&) {}
  void SetSelectedShotSector(int sectorIndex) { shotSectorIndex = sectorIndex; }
  void SetSelectedTimingWindow(int index) { timingWindowIndex = index; }
  void SetShotTimingWindowOnClient(int timingWindow) { timingWindowIndex = timingWindow; }
  void SetSelectedShotTimingWindow(bool hasPlayedDummyShot, float battingSwipeTime, float swipeDistance);
  int GetSelectedTimingWindow() const;
  OutType GetOutType() const;
  void AssignRunningEndPositionDependsOnBowlerRP();
  void PlayBatsmanShotAnimation(int selectedShotSector, int timingWindow);
  void PlayBatsmanMissShotAnimation();
  void CheckForShotFollowAnimation(int result);
  void PLayRunningAnimation();
  void ResetToIdleAnimation();
  void ResetAnimOnInningsStart() { ResetToIdleAnimation(); }
  void UpdateBatsmanPosition(int positionIndex);
  void StopIndicatorAnimation();
  void PlayMatchEndGameAnimation(bool hasMatchWon);

  // for clips to call
  void DeterminePlayerIndicator();
  void PrepareForNewDelivery();
  void OnCutSceneCameraAnimationCompleted() { ResetToIdleAnimation(); }

  void OnStateEnter(Animator& animator, const StateInfo& state, int layer);
  void OnStateExit(Animator& animator, const StateInfo& state, int layer);

  SCENE_CLASS(BatsmanController2, anim, animBat, animHelmet, batsmanHips, playerIndicatorParent,
              &BatsmanController2::DeterminePlayerIndicator, &BatsmanController2::PrepareForNewDelivery,
              &BatsmanController2::OnCutSceneCameraAnimationCompleted)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void update() override;
};

class BatsmanStateBehaviour : public StateHook {  // tells the avatar what its body's animator does
 public:
  void Init(Ref<BatsmanController2> batsman) { batsman_ = batsman; }
  void entered(Animator& animator, const StateInfo& state) override { if (batsman_) batsman_->OnStateEnter(animator, state, state.layer); }
  void left(Animator& animator, const StateInfo& state) override { if (batsman_) batsman_->OnStateExit(animator, state, state.layer); }
  STATE_HOOK(BatsmanStateBehaviour)

 private:
  Ref<BatsmanController2> batsman_;
};
