// Finds the first bowler of a kind.
#pragma once
#include "game/core/people/characters.hpp"

namespace game {

inline int first_bowler(bool spins) {
  int man = 0;
  while (CharacterSystem4_Data::GetCharacterRole(man) != Role::BOWLER ||
         CharacterSystem4_Data::IsCharacterBowlerSpinner(man) != spins)
    ++man;
  return man;
}

}  // namespace game
