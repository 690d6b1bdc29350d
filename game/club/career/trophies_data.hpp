// How a match changes a player's trophies.
#pragma once
#include <array>

#include "game/core/table.hpp"

namespace game {

// Trophies of a beginner: the reward of the first victory, and the maximum after the second one.
constexpr int first_victory_trophies = 30, max_trophies_after_two_victories = 58;

class TrophiesData {
 public:
  using TrophyChange = std::array<int, 2>;  // trophies for a win and for a defeat
  static constexpr int equal_range = 25;    // opponents with a smaller difference in trophies count as equal
  static constexpr int min_league_trophies = 4000;
  // Against a weaker, equal and stronger opponent; one row for every 100 trophies.
  std::vector<TrophyChange> data1, data2, data3;

  TrophiesData();

  // Positive for a win, negative for a defeat.
  int GetTrophies(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
  int GetTrophiesCountForArenas(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
  // From 4000 trophies on.
  int GetTrophiesCountForLeague(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
};

}  // namespace game
