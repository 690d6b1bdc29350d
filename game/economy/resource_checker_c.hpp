// Changes of the player's coins and gems. What the bar at the top of the menu shows of them comes with the menu.
#pragma once
#include <string>

#include "game/economy/resource_type.hpp"

struct ResourceChecker_C {
  static void ClaimResource(ResourceType kind, int count);                // to the player's stock
  static void SetResponseSuperOverRewardClaim(const std::string& coins);  // the server's count of them
};
