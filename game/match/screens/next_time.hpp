// What the player could have done better in a match that he has lost: one thing, the one that has cost him most. Nobody
// reads the same after two defeats: then it is the second.
#pragma once
#include <optional>
#include <string>

#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class NextTime : public InningsGameState {
 public:
  struct Advice {
    std::string fact, better;  // both empty: nothing stands out
    int about = -1;
  };
  // Of the match that has just ended.
  static Advice advice();

  struct Played {
    int balls = 0, runs = 0, too_soon = 0, too_late = 0, wrong_way = 0;  // with the bat
    int bowled = 0, conceded = 0, on_the_best = 0;                       // with the ball
    int levels = 0;   // by which his opponent's men are better, together
    int resting = 0;  // better men of his than who has played
  };
  static Advice advice(const Played& played, int last = -1);  // last: what he has read about after the defeat before

  SCENE_CLASS(NextTime)

 protected:
  void enabled() override;
  void OnUpdatingScores() override;

 private:
  void swiped();
  static Played& played;
  static std::optional<Advice>& told;  // it stays while he looks at the result
};

}  // namespace game
