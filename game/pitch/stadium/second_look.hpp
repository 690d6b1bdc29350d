// A close-up between two balls, after the scores are updated: of the batter who has missed or walks off, or of the
// stumps as they break.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class SecondLook : public InningsGameState {
 public:
  void OnUpdatingScores() override;
  void OnInningsStart() override { end(); }

  SCENE_CLASS(SecondLook)

 protected:
  void enabled() override;

 private:
  void look();
  void look_at_his_face();
  void look_at_stumps();
  void keep_it();
  void end();
  void (SecondLook::*look_)() = nullptr;  // the close-up to show when the match camera is back
  std::size_t looks_ = 0;
};

}  // namespace game
