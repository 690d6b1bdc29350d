// It rains coins, or gems: once, for two seconds, over all of an element.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

struct PictureRain {
  static void fall(const Ref<Node>& over, const std::string& picture, int count = 36);
};

}  // namespace game
