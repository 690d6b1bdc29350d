// Some bowlers are faster or slower against left- or right-handers, or in a certain over.
#pragma once
#include <array>

#include "engine/engine.hpp"

namespace game {

namespace Palvenor {

struct BowlerStrengthWeaknessManager {
  using Condition = std::array<int, 2>;  // hand (1 left, 0 right) and completed overs; -1: any
  static const std::array<Condition, 80>& bowlerStrengthData();
  static const std::array<Condition, 80>& bowlerWeaknessData();
  static float& bowlerSpeedFactor;  // +0.2, -0.2 or 0 for the next ball

  static void SetCanIncreaseBall2Speed(int bowler, bool isRightyBatsman, int over);
  static float GetSpeedFactor() { return bowlerSpeedFactor; }
  static bool CanIncreaseBowlerStrength(int character, int hand, int over);
  static bool CanDecreaseBowlerStrength(int character, int hand, int over);
  static bool GetBowlerState(int hand, int over, const Condition& condition);
};

}  // namespace Palvenor

using Palvenor::BowlerStrengthWeaknessManager;

}  // namespace game
