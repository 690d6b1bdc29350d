// The player's chest slots as the master server keeps them: texts, one entry a slot.
#pragma once
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

struct ChestInfo {
  std::string lastChestSeqIndex;
  std::vector<std::string> chestIndexArray, chestOpenTimeArray, arenaIndexArray;
  JSON_FIELDS(lastChestSeqIndex, chestIndexArray, chestOpenTimeArray, arenaIndexArray)
};
