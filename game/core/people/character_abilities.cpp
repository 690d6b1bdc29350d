#include "game/core/people/character_abilities.hpp"

namespace game {

namespace {
struct Abilities {  // a row of the file; all other values come from the table of characters
  int energyLevel = 0, againstLhb = 0, runningSpeed = 0;
  std::array<int, 8> batOrder{}, lines{};
  std::array<int, 2> batInnings{}, bowlInnings{};
  std::array<int, 18> batBalls{}, bowlBalls{};
  std::array<int, 29> types{};
  std::array<int, 6> lengths{};
  std::array<int, 4> dives{};
  TABLE_ROW(energyLevel, againstLhb, runningSpeed, batOrder, lines, batInnings, bowlInnings, batBalls, bowlBalls, types,
            lengths, dives)
};

std::vector<CharacterSystem3> read() {
  std::vector<CharacterSystem3> characters;
  for (const Abilities& a : read_table<Abilities>("character_abilities")) {
    const CharacterSystem4& c = CharacterSystem4_Data::character(int(characters.size()));
    const bool right_handed = c.isRightHanded == 1;
    CharacterSystem3 character{c.charId, c.name, c.rarity, c.role};
    character.isBowler = c.role == Role::BOWLER || c.role == Role::ALL_ROUNDER;
    character.isKeeper = c.role == Role::KEEPER;
    character.energyLevel = a.energyLevel;
    character.battingAbility = {right_handed, 1,          0,       2,       c.ball3Level, a.batOrder,
                                a.batInnings, a.batBalls, a.types, a.lines, a.lengths};
    character.bowlingAbility = {right_handed, c.rp, c.bowlerType, a.againstLhb, 0, a.bowlInnings, a.bowlBalls};
    character.fieldingAbility = {a.runningSpeed, a.dives};
    characters.push_back(character);
  }
  return characters;
}
}  // namespace

void CharacterSystem3_Data::Initialize() {
  log(Level::info, "Initialize CharacterSystem3_Data");
  cs3();
}
const std::vector<CharacterSystem3>& CharacterSystem3_Data::cs3() {
  static const auto table = read();
  return table;
}

}  // namespace game
