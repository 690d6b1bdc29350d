// PalvenorServerConfig: the master server's settings replace the game's own, two milliseconds after they came. What it
// leaves out counts as 0.
#pragma once
#include "engine/engine.hpp"
#include "records/account.hpp"

namespace game {

struct PalvenorServerConfig {
  static Task<> AssignServerConf(records::ProtoClientConfiguration configuration);
};

}  // namespace game
