// A close-up between two balls, after the scores are updated: of the batter who has missed or walks off, or of the
// stumps as they break.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class SecondLook : public InningsGameState {
 public:
  void OnUpdatingScores() override;
  void OnInningsStart() override { reset(); }

  SCENE_CLASS(SecondLook)

 protected:
  void enabled() override;

 private:
  void show_close_up();
  void show_batter();
  void show_stumps();
  void take_photo();
  void reset();
  void (SecondLook::*pending_close_up_)() = nullptr;  // the close-up to show when the match camera is back
  std::size_t close_up_count_ = 0;
};

}  // namespace game
