#include "game/core/chosen_match.hpp"

namespace game {

ChosenMatch& chosen_match() {
  static ChosenMatch& chosen = initially();
  return chosen;
}
void ChosenMatch::reset_after_match() { *this = {.level = level, .on_this_phone = on_this_phone}; }

}  // namespace game
