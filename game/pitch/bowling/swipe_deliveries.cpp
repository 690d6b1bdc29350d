#include "game/pitch/bowling/swipe_deliveries.hpp"

#include "game/core/table.hpp"
#include "game/pitch/bowling/catalogue_ball.hpp"

namespace game {

namespace Palvenor {

namespace {
struct SwipeRow {
  std::string swipe, delivery;
  TABLE_ROW(swipe, delivery)
};
}  // namespace

const std::unordered_map<std::string, std::string>& SwipeToBpcMapping::swipeToBpcDictionary() {
  static const auto table = [] {
    std::unordered_map<std::string, std::string> balls;
    for (auto& row : read_table<SwipeRow>("swipes")) balls.emplace(row.swipe, row.delivery);
    return balls;
  }();
  return table;
}

std::string SwipeToBpcMapping::GetBpcKeyForDelivery(const std::string& swipeKey) {
  const auto found = swipeToBpcDictionary().find(swipeKey);
  return found == swipeToBpcDictionary().end() ? default_delivery_key : found->second;
}

}  // namespace Palvenor

}  // namespace game
