// BpcValidator: finds the ball of the catalogue that lies nearest to a freely chosen pitch point.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace game {

namespace Palvenor {

struct BpcValidatedData {  // the offsets in line and length that are tried first, in this order
  std::vector<int> movementInLine, movementInLength;
  BpcValidatedData();
  void Initialize() const;
  static const BpcValidatedData& asset();
};

struct BpcValidator {
  static bool& isDeliveryKeyValidated;
  static constexpr int minBpcLengthAndline = 0, maxBpcLine = 27, maxBpcLength = 29;
  static int& tempAttemptCount;
  static int& count;                // radius of the wider search; the next one goes on from there
  static std::string& actualKey;    // what was asked for,
  static int &bpcLine, &bpcLength;  // and its pitch point

  // Always a key of the catalogue. Tried are the point itself and its neighbours, then ever wider rings, then any ball
  // of that type and release point, and "0_0_0404" if there is none.
  static std::string GetValidDeliveryKey(int deliveryType, int releasePoint, const std::string& pitchPoint);
  static void ResetValues() { isDeliveryKeyValidated = false; }
  static bool IsKeyAvailable(const std::string& key);

 private:
  // Each gives an empty text if it finds nothing.
  static std::string GetValidatedKey(int deliveryType, int releasePoint);
  static std::string GetKeyWithVarryingBpLineAndVarryingBpLength(int deliveryType, int releasePoint);
  static std::string GetRandomValue();
  static std::string probe(int deliveryType, int releasePoint, int line, int length);  // offsets from the pitch point
};

}  // namespace Palvenor

using Palvenor::BpcValidatedData;
using Palvenor::BpcValidator;

}  // namespace game
