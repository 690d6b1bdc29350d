// Base of classes that react to the stages of an innings. They are notified while enabled: in a match by the innings
// manager, in the tutorial by the event bus.
#pragma once
#include "engine/engine.hpp"

namespace game {

enum class GameState {
  INNINGS_START,
  DELIVERY_BEING_SELECTED,
  SHOT_BEING_SELECTED,  // from the release of the ball
  FIELDING_SIMULATION,  // the shot is known
  UPDATING_SCORES,
  INNINGS_COMPLETED,
  SIDE_BEING_SELECTED,
  SPEED_FACTOR_BEING_SELECTED,
  OVER_START,
};

class InningsGameState : public Component {
 public:
  virtual void OnInningsStart() {}
  virtual void OnOverStart() {}
  virtual void OnDeliveryBeingSelected() {}
  virtual void OnShotBeingSelected() {}
  virtual void OnFieldingSimulation() {}
  virtual void OnUpdatingScores() {}
  virtual void OnInningsCompleted() {}

  static Event<GameState>& state_changed;
  static void ChangeState(GameState state, InningsGameState& target);

 protected:
  void enabled() override;  // overriding classes must call it first

 private:
  void on_state_changed(GameState state) { ChangeState(state, *this); }
};

}  // namespace game
