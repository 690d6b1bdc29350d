// Coins or gems fly from somewhere in the menu to their counter at the top, one after the other, and make it jump.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "game/economy/resource_type.hpp"

void fly_to_bar(Vector3 from, ResourceType what, int icons, double seconds, std::function<void()> arrived = {});
