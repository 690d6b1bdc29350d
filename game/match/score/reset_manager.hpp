// Decides once per ball, from its result and the shot, whether the fielder's throw ends it.
#pragma once
#include "engine/engine.hpp"
#include "game/core/event_bus.hpp"

namespace game {

class ResetManager : public Component {
 public:
  static Ref<ResetManager>& instance;
  bool hasRecieved104 = false, hasRecieved105 = false;  // shot known, outcome known
  bool hasExecuted105 = false;                          // already decided
  bool isShotConnected = false, isForcedOut = false;
  bool canResetFromFielderCollectsBall = false;  // the fielder's throw ends the ball

  bool pcanResetFromFielderCollectsBall();  // decides now if necessary
  void ResetAllValues();

  SCENE_CLASS(ResetManager)

 protected:
  void created() override {
    if (!instance) instance = this;
  }
  void enabled() override;
  void update() override;

 private:
  void EventOnRecievedShotSelected(const Texts& shot);
  void EventOnDeliveryOutcomeReceived(const Texts&) { hasRecieved105 = true; }
  void decide_if_throw_ends_ball();
};

}  // namespace game
