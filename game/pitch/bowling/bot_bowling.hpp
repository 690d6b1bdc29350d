// The bot bowler: bowls a bowler's six deliveries in random order, each once an over.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

struct BotBowling {
  static std::vector<int>& unUsedSectorsforBatsman;
  static int& cardValue;  // the card of the last delivery
  // Deliveries of this over whose type is on several cards.
  static int& count;
  static int& countForFirstTwoSameDeliv;
  static int& countForLastTwoSameDeliv;
  static int& countForFirstLastSameDeliv;

  static std::string Get102();  // draws a new delivery: key|card|0
  // "SPEED FACTOR|DELIVERY MESSAGE". Draws the delivery first if isDrawn is false.
  static std::string Get103(const std::string& drawn102, bool isDrawn);
  static void Refresh();  // call it when an over begins
  static void SetCardvalue(const std::string& key);

  // Cards with the same delivery alternate, with two balls each.
  static int GetCardValueForSameDeliveryType() { return card_in_turn(count, {0, 1, 2, 0}); }
  static int GetCardValueForFirstTwoSameDeliveryType() { return card_in_turn(countForFirstTwoSameDeliv, {0, 1, 2, 2}); }
  static int GetCardValueForFirstLastSameDeliveryType() {
    return card_in_turn(countForFirstLastSameDeliv, {0, 2, 1, 1});
  }
  static int GetCardValueForLastTwoSameDeliveryType() { return card_in_turn(countForLastTwoSameDeliv, {1, 2, 0, 0}); }

 private:
  static int card_in_turn(int balls, std::array<int, 4> cards) { return cards[std::clamp((balls - 1) / 2, 0, 3)]; }
};

}  // namespace game
