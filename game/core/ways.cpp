#include "game/core/ways.hpp"

namespace game {

Event<bool>& Ways::match_completed = initially();

Ways& the_ways() {
  static Ways ways;
  return ways;
}

}  // namespace game
