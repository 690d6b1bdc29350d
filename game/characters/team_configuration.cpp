#include "game/characters/team_configuration.hpp"
#include "engine/engine.hpp"

int TeamConfiguration::GetBowlingOrder(int place) const {
  for (auto character = tmChar.rbegin(); character != tmChar.rend(); ++character)
    if (*character != wkpId && place-- == 0) return *character;
  throw KeyNotFound("The bowling order has no such place");
}
