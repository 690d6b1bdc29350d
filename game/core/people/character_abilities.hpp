// CharacterSystem3_Data: a second table of abilities by character id, which rates batting and bowling by innings, ball,
// line, length and delivery type. It doesn't decide any ball of a match. Unknown ids and places are an error.
#pragma once
#include "game/core/people/characters.hpp"

namespace game {

using Role3 = Role;

struct BattingAbility3 {
  bool isRightHanded = true;
  int placement = 1, batType = 0, timingWindowLevel = 2, ball3Level = 0;
  std::array<int, 8> batOrder{};
  std::array<int, 2> innings{};
  std::array<int, 18> ballNumber{};
  std::array<int, 29> againstDeliveryType{};
  std::array<int, 8> againstLine{};
  std::array<int, 6> againstLength{};
};

struct BowlingAbility3 {
  bool isRightHanded = true;
  int Rp = 1, bowlerType = 40, againstLhb = 0, againstRhb = 0;
  std::array<int, 2> innings{};
  std::array<int, 18> ballNumber{};
  bool IsBowlerSpinner() const { return is_spin_bowler(bowlerType); }
};

struct FieldingAbility3 {
  int runningSpeed = 0;
  std::array<int, 4> diveTypeByPosition{};
};

struct CharacterSystem3 {
  int charId = 0;
  std::string Name;
  Rarity rarity = Rarity::Common;
  Role3 role = Role3::BATSMAN;
  bool isBowler = false, isKeeper = false;  // promised: never read
  int energyLevel = 0, form = 1;
  BattingAbility3 battingAbility;
  BowlingAbility3 bowlingAbility;
  FieldingAbility3 fieldingAbility;

  // ---- promised: the game itself calls none of these
  int GetMaxEnergy() const { return 100 * energyLevel + 100; }
};

class CharacterSystem3_Data {
 public:
  static void Initialize();  // reads the table before the first ball
  static const std::vector<CharacterSystem3>& cs3();
  static int GetCharacterBattingInnings(int charId, int index) { return batting_ability(charId).innings.at(index); }
  static int GetCharacterBattingBallNumber(int charId, int index) {
    return batting_ability(charId).ballNumber.at(index);
  }
  static int GetCharacterAgainstDeliveryType(int charId, int index) {
    return batting_ability(charId).againstDeliveryType.at(index);
  }
  static int GetCharacterAgainstLine(int charId, int index) { return batting_ability(charId).againstLine.at(index); }
  static int GetCharacterAgainstLength(int charId, int index) {
    return batting_ability(charId).againstLength.at(index);
  }

 private:
  static const BattingAbility3& batting_ability(int charId) { return cs3().at(charId).battingAbility; }
};

}  // namespace game
