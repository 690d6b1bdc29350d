// Makes the game look for servers where none answers, whatever runs on this machine.
#pragma once
#include "engine/script/options.hpp"

namespace game {

struct UnreachableServers {
  UnreachableServers() { read_options({"--listen", "127.63.0.1"}); }
  ~UnreachableServers() { read_options({"--listen", "127.0.0.1"}); }
};

}  // namespace game
