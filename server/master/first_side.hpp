// All characters, and the side of a new player.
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
int shop_rarity_of(int character);  // the shop rates them differently; the length of a rest goes by it

// From data/settings/first_side.json: common players and one who dives, so that a clever ball gets a batter caught. A
// match with them costs less than a victory in the first arena pays.
const records::TeamConf& first_side();
int initial_level(int character);  // by rarity

}  // namespace server
