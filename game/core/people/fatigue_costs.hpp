// PlayerFatigueManager: the match reports here what each action costs a character. This has no effect yet: fatigue
// depends on the remaining cards, which the server counts.
#pragma once
#include "game/core/game_constants.hpp"

namespace game {

struct PlayerFatigueManager {
  static void CalculateFatigueForPlayer(int /*character*/, int /*energy*/) {}
  static void CalculateFatigueForOpponet(int /*character*/, int /*energy*/) {}
  static void UpdateFatigueAtEndOFGame(int /*character*/) {}
  static void record_energy_spent(bool is_own_character, int character, int energy) {
    (is_own_character ? CalculateFatigueForPlayer : CalculateFatigueForOpponet)(character, energy);
  }

  // ---- promised: the game itself calls none of these
  static void SetPlayerStartEnergy(int /*character*/) {}
};

inline int energy_cost_of_runs(int runs) {  // for each of the two batters
  using Config = PalvenorConfig;
  return runs == 1   ? Config::ENERGY_SPENT_FOR_1RUN
         : runs == 2 ? Config::ENERGY_SPENT_FOR_2RUN
         : runs == 3 ? Config::ENERGY_SPENT_FOR_3RUN
                     : 0;
}

}  // namespace game
