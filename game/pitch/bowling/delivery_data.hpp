// The catalogue: all balls that can be bowled, and the grid of pitch points. Loaded once from data/tables, then
// read-only.
#pragma once
#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/pitch/bowling/catalogue_ball.hpp"

namespace game {

namespace Palvenor::Data {

struct DeliveryData {
  std::array<int, 3> invertedStumpIndex{};        // the stump hit by the same ball to a left-hander
  std::vector<float> lengthZCoords, lineXCoords;  // of the 30 lengths and 28 lines of pitch points
  std::vector<std::string> availableDeliveryKeys;
  std::vector<DeliveryLogicAsset2> allDeliveriesFile;
  std::unordered_map<std::string, DeliveryLogicAsset2> deliveryDataDict;

  static const DeliveryData& asset();

  // A missing key, line or length throws KeyNotFound.
  const DeliveryLogicAsset2& GetDeliverylogicAsset(const std::string& key) const;
  bool has_record(const std::string& key) const { return deliveryDataDict.contains(key); }
  bool IsKeyAvailable(const std::string& key) const;
  std::string FindAvaibleKey(const std::string& prefix) const;  // the first key with this prefix, or empty
  int GetInvertedStumpIndex(int stump) const;
  float GetLineXCoords(int line) const;
  float GetLengthZCoords(int length) const;
  Vector3 pitch_point(const DeliveryKey& key) const;  // on the ground, for a right-hander
};

}  // namespace Palvenor::Data

using Palvenor::Data::DeliveryData;

}  // namespace game
