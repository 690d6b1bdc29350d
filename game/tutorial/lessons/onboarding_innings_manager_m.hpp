// Controls the overs and balls of a lesson. There is no other side, so a short wait replaces its messages. Events of a
// ball:
//   28 it is prepared -> 29 both are ready -> the bot or the player chooses it -> it is played -> it ends
#pragma once
#include "engine/engine.hpp"

namespace game {

class Bowling_M;
class OnboardingInningsManager_C;

class OnboardingInningsManager_M : public Component {
 public:
  static Ref<OnboardingInningsManager_M>& instance;
  Ref<OnboardingInningsManager_C> inningsManager_C;
  Ref<Bowling_M> bowling_M;
  bool haveTriggeredReset = false;  // the present ball has ended

  void Init(Ref<OnboardingInningsManager_C> display, Ref<Bowling_M> bowling);
  void StartNewInnings();
  void StartBowlingIntro();
  void SendReadyDeliveryToGameServer();  // starts the next ball; the coach calls it after speaking
  void BothClientReadyForNextDelivery();
  void DeliverySelected(const std::string& deliveryKey);
  void SendDeliveryOutComes();  // only for a ball that the batter left
  void Reset();                 // ends the ball; further calls for the same ball do nothing
  void ResetSwipeStateOfBatsman(bool shouldTakeInput);

  SCENE_CLASS(OnboardingInningsManager_M)

 protected:
  void created() override { instance = this; }

 private:
  void PrepareForNewOver();
  void StartNewOver();
  void PrepareDelivery();
  void EndOfDeliveryForBattingTut();
  void end_level();
  void CheckForTargetCompletion();
  void ResetDeliveries();
  void EndOfDeliveryForBowlingIntro();
  bool ShouldWaitToReadShotOutComeDialogue() const;
  Routine prepare_next_ball();
  Routine uncover_pitch();
  Routine prepare_next_swipe(bool accepts_input);
};

}  // namespace game
