// How fast a match runs. Against a bot, a tap skips what is only shown, and a decided match can be played out quickly.
// Only game time runs faster; the results don't change.
#pragma once
#include "engine/ui/widgets.hpp"
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class MatchPace : public InningsGameState {
 public:
  Ref<Node> finish;     // the FINISH button
  Ref<Group> can_skip;  // the hint that a tap skips ahead, until the player has tried it

  void play_the_rest();

  SCENE_CLASS(MatchPace)

 protected:
  void enabled() override;
  void disabled() override { game_speed(1); }
  void update() override;

 private:
  void OnInningsStart() override;
  void OnUpdatingScores() override;
  void on_ball_start();
  void on_ball_arrival();
  void skip();
  void reset_pace();
  void hide_hint();
  double target_speed() const;
  bool is_hit_ = false;  // the ball was hit or has passed the bat
  bool is_decided_ = false, is_finishing_ = false, is_skipping_ = false;
  double result_speed_ = 1;
  int boundaries_ = 0;     // in this match so far
  double arrived_at_ = 0;  // when the ball reached or passed the bat
};

}  // namespace game
