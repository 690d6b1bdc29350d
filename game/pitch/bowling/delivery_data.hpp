// The catalogue: every ball that can be bowled, and the grid of pitch points. Read once from data/tables, then only
// read.
#pragma once
#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/pitch/bowling/catalogue_ball.hpp"

namespace game {

namespace Palvenor::Data {

struct DeliveryData {
  std::array<int, 3> invertedStumpIndex{};        // the stump that a left-hander's ball hits
  std::vector<float> lengthZCoords, lineXCoords;  // of the 30 lengths and 28 lines of pitch points
  std::vector<std::string> availableDeliveryKeys;
  std::vector<DeliveryLogicAsset2> allDeliveriesFile;
  std::unordered_map<std::string, DeliveryLogicAsset2> deliveryDataDict;

  static const DeliveryData& asset();

  // A missing key, line or length throws KeyNotFound.
  const DeliveryLogicAsset2& GetDeliverylogicAsset(const std::string& key) const;
  bool has_record(const std::string& key) const { return deliveryDataDict.contains(key); }
  bool IsKeyAvailable(const std::string& key) const;
  std::string FindAvaibleKey(const std::string& prefix) const;  // the first that begins so; empty: none
  int GetInvertedStumpIndex(int stump) const;
  float GetLineXCoords(int line) const;
  float GetLengthZCoords(int length) const;
  Vector3 pitch_point(const DeliveryKey& key) const;  // on the ground, for a right-hander
};

}  // namespace Palvenor::Data

using Palvenor::Data::DeliveryData;

}  // namespace game
