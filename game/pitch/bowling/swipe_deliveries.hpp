// SwipeToBpcMapping: the ball for each swipe. A swipe key consists of type, release point, line code 1 to 6 and length
// code 7, 1, 3 or 5 (fullest first): "0_1_17".
#pragma once
#include <string>
#include <unordered_map>

namespace game {

namespace Palvenor {

struct SwipeToBpcMapping {
  static const std::unordered_map<std::string, std::string>& swipeToBpcDictionary();
  static std::string GetBpcKeyForDelivery(const std::string& swipeKey);  // "0_0_0404" for an unknown key
};

}  // namespace Palvenor

using Palvenor::SwipeToBpcMapping;

}  // namespace game
