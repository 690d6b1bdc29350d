// Finds the strongest side that the player can afford.
#pragma once
#include <vector>

#include "game/core/people/characters.hpp"

namespace game {

struct Candidate {
  int man = 0;
  Role role = Role::BATSMAN;
  int cost = 0, rating = 0;
  bool plays = false;  // now: preferred among equals
};
// Four batters, a keeper and three bowlers, who include all-rounders. Empty: there aren't enough characters.
std::vector<int> best_side(const std::vector<Candidate>& men, int budget);

}  // namespace game
