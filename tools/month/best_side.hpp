// Finds the strongest side that the player can afford.
#pragma once
#include <vector>

#include "game/core/people/characters.hpp"

namespace game {

struct Candidate {
  int character = 0;
  Role role = Role::BATSMAN;
  int cost = 0, rating = 0;
  bool is_in_team = false;  // now: preferred among equals
};
// Four batters, a keeper and three bowlers, who include all-rounders. Empty: there aren't enough characters.
std::vector<int> best_side(const std::vector<Candidate>& candidates, int budget);

}  // namespace game
