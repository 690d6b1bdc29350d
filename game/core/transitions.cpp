#include "game/core/transitions.hpp"

namespace game {

Event<bool>& Transitions::match_completed = initially();

Transitions& transitions() {
  static Transitions instance;
  return instance;
}

}  // namespace game
