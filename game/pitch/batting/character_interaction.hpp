// Timing windows of characters by sector and arm strength. Obsolete: matches use timing_level.hpp.
#pragma once
#include <array>
#include <map>

#include "game/core/people/character_descriptions.hpp"

namespace game {

class CharacterInteraction {
 public:
  using Windows = std::array<float, 10>;  // upper bounds
  const CharacterSystem& charcterSystem = CharacterSystem::asset();
  std::map<int, Windows> BattingEachSectorsTimingWindows;  // by sector
  std::map<int, Windows> timingWindowDistribution;         // by strength: 0 to 8, 10 to 18, 20 to 30
  Windows currenttimingWindows{};

  CharacterInteraction();
  void GetTimingWindowsDistribution(int characterID);
};

}  // namespace game
