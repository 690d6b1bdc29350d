// Finds the first bowler of a kind.
#pragma once
#include "game/core/people/characters.hpp"

namespace game {

inline int first_bowler(bool is_spinner) {
  int character = 0;
  while (CharacterSystem4_Data::GetCharacterRole(character) != Role::BOWLER ||
         CharacterSystem4_Data::IsCharacterBowlerSpinner(character) != is_spinner)
    ++character;
  return character;
}

}  // namespace game
