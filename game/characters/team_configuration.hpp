// A side's line-up of eight and its field, and the JSON form in which both are stored and exchanged.
#pragma once
#include <vector>
#include "game/fielding/field_placement.hpp"

struct TeamConfiguration {
  int ver = 0;
  std::vector<int> tmChar;  // character ids in batting order
  int wkpId = 0;            // the keeper, one of them
  std::vector<FieldPlacement> field;
  JSON_FIELDS(ver, tmChar, wkpId, field)

  int GetBattingOrder(int place) const { return tmChar.at(place); }
  int GetBowlingOrder(int place) const;  // the batting order from its end, without the keeper
};
