// Coins or gems rain over a whole element, once, for two seconds.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

struct PictureRain {
  static void fall(const Ref<Node>& element, const std::string& picture, int count = 36);
};

}  // namespace game
