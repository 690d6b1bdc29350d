// BpcValidator: finds the ball of the catalogue that is nearest to any pitch point.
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
  static bool& isDeliveryKeyValidated;  // promised: never read
  static constexpr int minBpcLengthAndline = 0, maxBpcLine = 27, maxBpcLength = 29;
  static int& tempAttemptCount;
  static int& count;                // radius of the wider search; the next search continues from there
  static std::string& actualKey;    // the requested key
  static int &bpcLine, &bpcLength;  // its pitch point

  // Always returns a key of the catalogue. Tries the point and its neighbours, then wider and wider rings, then any
  // ball of this type and release point, and finally "0_0_0404".
  static std::string GetValidDeliveryKey(int deliveryType, int releasePoint, const std::string& pitchPoint);
  static void ResetValues() { isDeliveryKeyValidated = false; }
  static bool IsKeyAvailable(const std::string& key);

 private:
  // Each of these returns an empty text if it finds nothing.
  static std::string GetValidatedKey(int deliveryType, int releasePoint);
  static std::string GetKeyWithVarryingBpLineAndVarryingBpLength(int deliveryType, int releasePoint);
  static std::string GetRandomValue();
  static std::string probe(int deliveryType, int releasePoint, int line, int length);  // offsets from the pitch point
};

}  // namespace Palvenor

using Palvenor::BpcValidatedData;
using Palvenor::BpcValidator;

}  // namespace game
