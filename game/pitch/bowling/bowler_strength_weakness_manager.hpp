// Some bowlers are quicker, or slower, against one hand or in one over.
#pragma once
#include <array>

#include "engine/engine.hpp"

namespace game {

namespace Palvenor {

struct BowlerStrengthWeaknessManager {
  using Condition = std::array<int, 2>;  // hand (1 left, 0 right) and overs completed; -1: doesn't matter
  static const std::array<Condition, 80>& bowlerStrengthData();
  static const std::array<Condition, 80>& bowlerWeaknessData();
  static float& bowlerSpeedFactor;  // +0.2, -0.2 or 0 for the coming ball

  static void SetCanIncreaseBall2Speed(int bowler, bool isRightyBatsman, int over);
  static float GetSpeedFactor() { return bowlerSpeedFactor; }
  static bool CanIncreaseBowlerStrength(int character, int hand, int over);
  static bool CanDecreaseBowlerStrength(int character, int hand, int over);
  static bool GetBowlerState(int hand, int over, const Condition& condition);
};

}  // namespace Palvenor

using Palvenor::BowlerStrengthWeaknessManager;

}  // namespace game
