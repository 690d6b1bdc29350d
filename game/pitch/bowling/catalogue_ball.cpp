#include "game/pitch/bowling/catalogue_ball.hpp"

#include <algorithm>

#include "game/pitch/bowling/ball_length.hpp"

namespace game {

namespace Palvenor {

namespace {
bool all_digits(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}
}  // namespace

std::string two_digits(int n) { return {char('0' + n / 10 % 10), char('0' + n % 10)}; }

DeliveryKey DeliveryKey::read(std::string_view key) {
  const auto parts = split(key, '_');
  DeliveryKey read;
  if (parts.size() != 3 || parts[2].size() != 4 || !std::ranges::all_of(parts, all_digits)) return {};
  if (!read_value(parts[0], read.type) || !read_value(parts[1], read.release_point)) return {};
  read_value(parts[2].substr(0, 2), read.line);
  read_value(parts[2].substr(2), read.length);
  return read;
}

std::string DeliveryKey::pitch_point() const { return two_digits(line) + two_digits(length); }
std::string DeliveryKey::text() const {
  return std::to_string(type) + "_" + std::to_string(release_point) + "_" + pitch_point();
}

DeliveryLogicAsset2::DeliveryLogicAsset2(std::string key, int cpLine, int cpLength, float x, float y, float z,
                                         int stumpIndex, int isLbw)
    : key(std::move(key)),
      cpLine(cpLine),
      cpLength(cpLength),
      keeperPoint{x, y, z},
      stumpIndex(stumpIndex),
      isLBW(isLbw) {
  GetDeliveryType();
  GetReleasePointIndex();
  GetBpKey();
}

std::vector<std::string> DeliveryLogicAsset2::GetStringArray() const {
  std::vector<std::string> parts;
  for (auto part : split(key, '_')) parts.emplace_back(part);
  return parts;
}

int DeliveryLogicAsset2::GetDeliveryType() {
  const auto parts = split(key, '_');
  if (!parts.empty()) read_value(parts[0], deliveryType);
  return deliveryType;
}
int DeliveryLogicAsset2::GetReleasePointIndex() {
  const auto parts = split(key, '_');
  if (parts.size() > 1) read_value(parts[1], releasePointIndex);
  return releasePointIndex;
}
std::string DeliveryLogicAsset2::GetBpKey() {
  const auto parts = split(key, '_');
  if (parts.size() > 2) bouncePointCollider = parts[2];
  return bouncePointCollider;
}

int DeliveryLogicAsset2::GetCpIndex2() const {
  const int length = GetCorrectedCpLength();
  return cpLine * 3 - 3 + (length == BallLength::full ? 0 : length == BallLength::good ? 1 : 2);
}

}  // namespace Palvenor

}  // namespace game
