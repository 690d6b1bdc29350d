// Whoever reacts to the stages of an innings derives from this. While enabled it hears them: in the match from the
// innings manager, in the tutorial from the bus.
#pragma once
#include "engine/engine.hpp"

namespace game {

enum class GameState {
  INNINGS_START,
  DELIVERY_BEING_SELECTED,
  SHOT_BEING_SELECTED,  // from the bowler's release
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

  static Event<GameState>& moved_on;
  static void ChangeState(GameState state, InningsGameState& target);

 protected:
  void enabled() override;  // a class that overrides it calls it first

 private:
  void hear(GameState state) { ChangeState(state, *this); }
};

}  // namespace game
