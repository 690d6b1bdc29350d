// Stands in for the matchmaking client: after a while it finds the bot of the virtual server. Until the match begins,
// the practice game goes on in the mode in which it was started.
#pragma once
#include "engine/engine.hpp"

struct BotSearch {
  static inline float& seconds = initially(30);  // of game time
  static void begin();
  static void match_begins();  // the practice game is over
};
