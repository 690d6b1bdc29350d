// The characters there are, and with which a new player begins.
#pragma once
#include <vector>

#include "engine/storage/table.hpp"
#include "records/possessions.hpp"

namespace server {

struct Character {
  int charId = 0, rarity = 0, unlockArena = 0;
  TABLE_ROW(charId, rarity, unlockArena)
};
const std::vector<Character>& characters();
int rarity_of(int character);       // 0 common to 3 legendary
int shop_rarity_of(int character);  // the shop has its own view of that; rests go by it

// data/settings/first_side.json: common men and one who dives, so that a clever ball gets a batter caught. A match with
// them costs less than the first ground's victory pays.
const records::TeamConf& first_side();
int first_level(int character);  // by his rarity

}  // namespace server
