// The bot bowler: goes through a bowler's six deliveries in a random order, each once an over.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

struct BotBowling {
  static std::vector<int>& unUsedSectorsforBatsman;
  static int& cardValue;  // the card of the last delivery
  // deliveries of this over whose type lies on several cards
  static int& count;
  static int& countForFirstTwoSameDeliv;
  static int& countForLastTwoSameDeliv;
  static int& countForFirstLastSameDeliv;

  static std::string Get102();  // a new draw: delivery key|card|0
  // "SPEED FACTOR|DELIVERY MESSAGE". A delivery that isn't drawn yet is drawn here.
  static std::string Get103(const std::string& drawn102, bool isDrawn);
  static void Refresh();  // an over begins
  static void SetCardvalue(const std::string& key);

  // Cards with the same delivery take turns, two balls each.
  static int GetCardValueForSameDeliveryType() { return in_turn(count, {0, 1, 2, 0}); }
  static int GetCardValueForFirstTwoSameDeliveryType() { return in_turn(countForFirstTwoSameDeliv, {0, 1, 2, 2}); }
  static int GetCardValueForFirstLastSameDeliveryType() { return in_turn(countForFirstLastSameDeliv, {0, 2, 1, 1}); }
  static int GetCardValueForLastTwoSameDeliveryType() { return in_turn(countForLastTwoSameDeliv, {1, 2, 0, 0}); }

 private:
  static int in_turn(int balls, std::array<int, 4> cards) { return cards[std::clamp((balls - 1) / 2, 0, 3)]; }
};

}  // namespace game
