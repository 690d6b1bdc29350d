// PalvenorServerConfig: replaces the game's settings by those of the master server, two milliseconds after they arrive.
// Missing values count as 0.
#pragma once
#include "engine/engine.hpp"
#include "records/account.hpp"

namespace game {

struct PalvenorServerConfig {
  static Task<> AssignServerConf(records::ProtoClientConfiguration configuration);
};

}  // namespace game
