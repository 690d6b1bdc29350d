// Which of the player's men make the strongest side that his budget allows.
#pragma once
#include <vector>

#include "game/core/people/characters.hpp"

namespace game {

struct Candidate {
  int man = 0;
  Role role = Role::BATSMAN;
  int cost = 0, rating = 0;
  bool plays = false;  // now: of equals he stays
};
// Four batsmen, a keeper, and three who bowl; all-rounders are among the last. Empty: there aren't enough.
std::vector<int> best_side(const std::vector<Candidate>& men, int budget);

}  // namespace game
