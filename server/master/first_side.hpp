// What a new player begins with.
#pragma once
#include "records/possessions.hpp"

namespace server {

const records::TeamConf& first_side();  // data/settings/lineup_player.json
int first_level(int character);         // by his rarity

}  // namespace server
