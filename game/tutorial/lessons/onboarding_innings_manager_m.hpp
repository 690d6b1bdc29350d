// Leads a lesson through its overs and balls. Nobody else has to be ready: a wait stands in for the other side.
//   28 a ball is prepared -> 29 both are ready -> the bot or the player chooses it -> it is played -> its end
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
  bool haveTriggeredReset = false;  // the present ball has been ended

  void Init(Ref<OnboardingInningsManager_C> display, Ref<Bowling_M> bowling);
  void StartNewInnings();
  void StartBowlingIntro();
  void SendReadyDeliveryToGameServer();  // the next ball; the coach calls it when he has said what he wanted
  void BothClientReadyForNextDelivery();
  void DeliverySelected(const std::string& deliveryKey);
  void SendDeliveryOutComes();  // of a ball that he let pass
  void Reset();                 // the first call of a ball ends it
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
  Routine ready();
  Routine uncover();
  Routine reset_batsman(bool takes_input);
};

}  // namespace game
