// The strengths and weaknesses of batters. Before every ball the striker is checked against the bowler and the over.
#pragma once
#include "engine/engine.hpp"

namespace game {

enum class BatsmanAbilty { STRENGTH, WEAKNESS, NONE };

struct BatsmanAbilites {
  int charId = 0;
  std::vector<int> bowlerTypes{-1};  // {-1}: none
  int overNumber = -1;               // 0 is the first over; -1: none
  bool applies(int over, int bowler_type) const;

  // ---- promised: the game itself calls none of these
  int GetOverNumber() const { return overNumber; }
  const std::vector<int>& GetBowlerTypes() const { return bowlerTypes; }
};

class BatsmanStrengthWeaknessManager {
 public:
  static const std::vector<BatsmanAbilites>& batsmanStrengths();  // by character id
  static const std::vector<BatsmanAbilites>& batsmanWeekness();
  // A strength takes precedence over a weakness.
  static BatsmanAbilty ability(int character, int over, int bowler_type);

  static void SetBatsmanAbility(int character, int over, int bowler_type) {
    batsmanAbilty = ability(character, over, bowler_type);
  }
  static BatsmanAbilty GetBatsmanAbility() { return batsmanAbilty; }
  static BatsmanAbilty& batsmanAbilty;  // for the present ball
};

}  // namespace game
