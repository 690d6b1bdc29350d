// DeliveryLogicAsset2: one ball of the catalogue, in a right-hander's frame. Its key consists of type, release point
// and pitch point: "0_1_1206".
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

namespace Palvenor {

std::string two_digits(int n);                            // "07"
constexpr const char* default_delivery_key = "0_0_0404";  // the fallback if no other ball is possible

// The parts of a key. A text that isn't a delivery key has type -1.
struct DeliveryKey {
  int type = -1, release_point = 0, line = 0, length = 0;  // line 0 to 27 across the pitch, length 0 to 29 along it
  static DeliveryKey read(std::string_view key);
  explicit operator bool() const { return type >= 0; }
  std::string pitch_point() const;  // four digits: "1206" is line 12, length 6
  std::string text() const;
};

struct DeliveryLogicAsset2 {
  std::string key;
  int cpLine = 0, cpLength = 0;  // where the ball meets the bat; the raw lengths 7 and 8 mean 1 and 2
  Vector3 keeperPoint;
  int stumpIndex = 0;  // -1: misses the stumps
  int isLBW = 0;
  int deliveryType = 0, releasePointIndex = 0;  // these three are also parts of the key
  std::string bouncePointCollider;

  DeliveryLogicAsset2() = default;
  DeliveryLogicAsset2(std::string key, int cpLine, int cpLength, float x, float y, float z, int stumpIndex, int isLbw);
  bool operator==(const DeliveryLogicAsset2&) const = default;

  int GetDeliveryType();  // these three read the key and also store the result in the field
  int GetReleasePointIndex();
  std::string GetBpKey();

  int GetCorrectedCpLine() const { return cpLine; }
  int GetRawCpLength() const { return cpLength; }
  int GetCorrectedCpLength() const { return cpLength == 7 || cpLength == 8 ? cpLength - 6 : cpLength; }
  int GetCpNumber() const { return cpLine * 10 + GetCorrectedCpLength(); }  // key of AllCoordinates::cpDictionary
  int GetCpIndex2() const;  // 0 to 17, for the struck ball: lines 1 to 6, each with three classes of length

  // ---- promised: the game itself calls none of these
  std::vector<std::string> GetStringArray() const;
  bool IsOtw() const { return releasePointIndex == 0 || releasePointIndex == 1; }
  int GetCpIndex() const { return cpLine * 6 + GetCorrectedCpLength(); }
};

}  // namespace Palvenor

using Palvenor::DeliveryKey;
using Palvenor::DeliveryLogicAsset2;

}  // namespace game
