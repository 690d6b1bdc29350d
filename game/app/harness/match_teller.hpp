// Prints a match ball by ball to the standard output, for games without a window.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class MatchTeller : public InningsGameState {
 public:
  static bool& is_printing;
  void OnInningsStart() override;
  void OnOverStart() override;
  void OnUpdatingScores() override;  // the ball has ended and is counted

  SCENE_CLASS(MatchTeller)

 protected:
  void enabled() override;

 private:
  void on_match_finished(bool won);
  void on_super_over_finished();
};

}  // namespace game
