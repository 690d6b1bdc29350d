// The arenas and their stadiums. Trophies decide which arena a player is in.
#pragma once
#include <string>
#include <vector>

#include "game/core/table.hpp"

namespace game {

struct Arena {
  int currentArenaIndex = 0;
  std::string arenaName;
  int stadiumIndex = 0;
  std::string stadiumName, stadiumLocation;
  int nextArenaTrophiesRequired = 0;  // the most trophies that still belong to this arena; -1: the last arena
  int victoryCoins = 0;
  TABLE_ROW(currentArenaIndex, arenaName, stadiumIndex, stadiumName, stadiumLocation, nextArenaTrophiesRequired,
            victoryCoins)
};

class ArenaData {
 public:
  std::vector<Arena> arenas = read_table<Arena>("arenas");

  static constexpr int maxWinsPerDay = 20;  // further wins on the same day earn no coins

  int GetArenaIndex(int trophiesCount) const;  // never returns to 0 once the player has reached arena 1
  int GetTrophiesRequiredForArena(int arenaIndex) const;
  int GetMaxWinsPerDay() const { return maxWinsPerDay; }

  // Clamps the index to the list.
  int ValidateArenaIndex(int arenaIndex) const { return std::clamp(arenaIndex, 0, int(arenas.size()) - 1); }
  const std::string& GetStadiumName(int arenaIndex) const { return arena(arenaIndex).stadiumName; }
  const std::string& GetStadiumLocation(int arenaIndex) const { return arena(arenaIndex).stadiumLocation; }
  int GetNextArenaTrophyRequired(int arenaIndex) const { return arena(arenaIndex).nextArenaTrophiesRequired; }
  int GetVictoryCoins(int arenaIndex) const { return arena(arenaIndex).victoryCoins; }

  // ---- promised: the game itself calls none of these
  int GetStadiumIndex(int arenaIndex) const { return arena(arenaIndex).stadiumIndex; }
  const std::string& GetArenaName(int arenaIndex) const { return arena(arenaIndex).arenaName; }

 private:
  const Arena& arena(int index) const { return arenas.at(ValidateArenaIndex(index)); }
};

}  // namespace game
