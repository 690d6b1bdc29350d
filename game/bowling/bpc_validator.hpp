// Finds the ball of the catalogue that lies nearest to a freely chosen pitch point.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace Palvenor {

struct BpcValidatedData {  // the offsets in line and length that are tried first, in this order
  std::vector<int> movementInLine, movementInLength;
  BpcValidatedData();
  void Initialize() const;
  static const BpcValidatedData& asset();
};

struct BpcValidator {
  static inline bool& isDeliveryKeyValidated = initially(false);
  static inline int& tempAttemptCount = initially(30);
  static inline int& count = initially(0);  // radius of the wider search; the next one goes on from there

  // Always a key of the catalogue. Tried are the point itself and its neighbours, then ever wider rings, then any ball
  // of that type and release point, and "0_0_0404" if there is none.
  static std::string GetValidDeliveryKey(int deliveryType, int releasePoint, const std::string& pitchPoint);
  static void ResetValues() { isDeliveryKeyValidated = false; }
  static bool IsKeyAvailable(const std::string& key);
};

}  // namespace Palvenor

using Palvenor::BpcValidatedData;
using Palvenor::BpcValidator;
