// The player's chests. Until the menu shows them, only the chest that a won match earns is asked for.
#pragma once
#include "engine/engine.hpp"

struct ChestSlots_C {
  static inline int& lastPopulatedChestId = initially(0);
  static Task<> RequestRewardChestOnGameOver(std::string lastChestSquenceIndex);
};
