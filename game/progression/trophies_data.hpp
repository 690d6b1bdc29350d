// What a match changes in a player's trophies.
#pragma once
#include <array>

#include "game/core/table.hpp"

class TrophiesData {
 public:
  static constexpr int offset = 25;  // an opponent with fewer than so many more or less is about level
  static constexpr int league_from = 4000;

  // Won ones are positive, lost ones negative.
  int GetTrophies(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
  int GetTrophiesCountForArenas(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;
  int GetTrophiesCountForLeague(int playerTrophiesCount, int opponentTrophiesCount, bool isWon) const;  // from 4000

 private:
  struct Row {  // won, lost
    std::array<int, 2> lower{}, level{}, higher{};
    TABLE_ROW(lower, level, higher)
  };
  static int change(const Row& row, int player, int opponent, bool won);
  std::vector<Row> league_ = read_table<Row>("league_trophies");  // one every 100 trophies
};
