// What may be earned before a match. There is nothing yet: the match starts at once.
#pragma once
#include "game/ui/navigation_manager.hpp"

struct ReviewEarnedReward {
  static void show() { NavigationManager::instance->StartMatchKrt(true); }
};
