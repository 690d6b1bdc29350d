// How fast a ball goes by. A bot doesn't mind: a tap leads past what is only shown, and once a match is decided the
// rest can be played out at once. Only game time is shorter; what the balls bring stays.
#pragma once
#include "engine/ui/widgets.hpp"
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class MatchPace : public InningsGameState {
 public:
  Ref<Node> finish;     // the button
  Ref<Group> can_skip;  // says that a tap leads on, until somebody has tried it

  void play_the_rest();

  SCENE_CLASS(MatchPace)

 protected:
  void enabled() override;
  void disabled() override { pace(1); }
  void update() override;

 private:
  void OnInningsStart() override;
  void OnUpdatingScores() override;
  void ball_begins();
  void ball_arrives();
  void skip();
  void forget();
  void say_nothing();
  double wanted() const;
  bool is_hit_ = false;  // or has passed the bat
  bool decided_ = false, plays_rest_ = false, skips_ = false;
  double of_this_result_ = 1;
  int boundaries_ = 0;     // of the match
  double arrived_at_ = 0;  // at the bat, or behind it
};

}  // namespace game
