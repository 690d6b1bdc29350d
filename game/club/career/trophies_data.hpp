// What a match changes in a player's trophies.
#pragma once
#include <array>

#include "game/core/table.hpp"

namespace game {

// A beginner has won once or twice: what the first victory brings him, and the most that he has after the second.
constexpr int one_victory = 30, two_victories = 58;

class TrophiesData {
 public:
  using Change = std::array<int, 2>;  // won, lost
  static constexpr int offset = 25;   // an opponent with fewer than so many more or less is about level
  static constexpr int league_from = 4000;
  std::vector<Change> data1, data2, data3;  // against a weaker, a level and a stronger opponent: one every 100 trophies

  TrophiesData();

  // Won ones are positive, lost ones negative.
  int GetTrophies(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
  int GetTrophiesCountForArenas(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
  int GetTrophiesCountForLeague(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;  // from 4000
};

}  // namespace game
