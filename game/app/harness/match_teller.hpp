// Tells a match ball by ball on the standard output, for who plays it without a picture.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class MatchTeller : public InningsGameState {
 public:
  static bool& aloud;
  void OnInningsStart() override;
  void OnOverStart() override;
  void OnUpdatingScores() override;  // the ball is over, and counted

  SCENE_CLASS(MatchTeller)

 protected:
  void enabled() override;

 private:
  void match_finished(bool won);
  void super_over_finished();
};

}  // namespace game
