#include "game/pitch/bowling/present_delivery.hpp"

#include <algorithm>

#include "game/core/extensions.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

namespace Palvenor {
DeliveryLogicAsset2& AllDeliveries2::rightySelectedDelivery = initially();

namespace {
constexpr std::array<int, 28> lines(int first, int step) {
  std::array<int, 28> all{};
  for (int i = 0; i < 28; ++i) all[i] = first + i * step;
  return all;
}
}  // namespace

const std::array<int, 28> AllDeliveries2::invertedBpcLines = lines(27, -1),
                          AllDeliveries2::actualBpcLines = lines(0, 1);

int AllDeliveries2::mirrored_line(int line) {
  const auto at = std::ranges::find(actualBpcLines, line);
  if (at == actualBpcLines.end()) throw KeyNotFound("no line " + std::to_string(line));
  return invertedBpcLines[at - actualBpcLines.begin()];
}

void AllDeliveries2::Initialize() { log("Initializing AllDeliveries2"); }

void AllDeliveries2::SetRightySelectedDelivery(const std::string& deliveryKey) {
  rightySelectedDelivery = DeliveryData::asset().GetDeliverylogicAsset(deliveryKey);
}

std::string AllDeliveries2::GetDeliveryDescription(int deliveryType) { return DeliveryType::name(deliveryType); }

std::string AllDeliveries2::surprise_name(const std::string& key) {
  const std::string type = GetDeliveryDescription(DeliveryKey::read(key).type);
  constexpr std::array reverse{"Reverse In Swing", "Reverse Out Swing", "Fast Reverse Inswing", "Reverse Outswing"};
  return type == "Wrong 'Un" ? type : std::ranges::count(reverse, type) ? "Reverse Swing" : "";
}

std::string AllDeliveries2::GetDt_Rp_LineLength() {
  auto& ball = rightySelectedDelivery;
  return std::to_string(ball.GetDeliveryType()) + "_" + std::to_string(ball.GetReleasePointIndex()) + "_" +
         std::to_string(ball.GetCorrectedCpLine()) + std::to_string(ball.GetRawCpLength());
}

Vector3 AllDeliveries2::GetKeeperPointBasedOnBatsmanType(bool isRighty) {
  const Vector3 point = GetKeeperPoint();
  return {isRighty ? point.x : -point.x, point.y, point.z};
}

int AllDeliveries2::GetStumpIndexBasedOnBatsmanType(bool isRighty) {
  const int stump = GetStumpIndex();
  return isRighty || stump == -1 ? stump : DeliveryData::asset().GetInvertedStumpIndex(stump);
}

std::string AllDeliveries2::GetBpcKey(const std::string& key) {
  const auto parts = split(key, '_');
  return parts.size() > 2 ? std::string(parts[2]) : std::string();
}
int AllDeliveries2::GetBpcLine(const std::string& pitchPoint) {
  return StringExtensions::ToInt(pitchPoint.substr(0, 2));
}
int AllDeliveries2::GetBpcLength() { return StringExtensions::ToInt(GetBpcLength(GetBpcKey())); }
std::string AllDeliveries2::GetBpcLength(const std::string& pitchPoint) {
  return two_digits(pitchPoint.size() > 2 ? StringExtensions::ToInt(pitchPoint.substr(2)) : 0);
}

Vector3 AllDeliveries2::GetLengthIndicatorBasedOnBpcLineAndLength() {
  const float x = DeliveryData::asset().GetLineXCoords(GetBpcLine(GetBpcKey()));
  return {the_match().right_handed() ? x : -x, 0, GetGroundLevelLengthBasedOnBpcLength().z};
}
Vector3 AllDeliveries2::GetGroundLevelLengthBasedOnBpcLength() {
  return {0, 0, DeliveryData::asset().GetLengthZCoords(GetBpcLength())};
}

std::string AllDeliveries2::CalculateActualDeliveryKey(const std::string& key) {
  DeliveryKey inverted = DeliveryKey::read(key);
  if (!inverted) throw KeyNotFound("not a delivery key: " + key);
  inverted.release_point = the_match().release_point();
  inverted.line = mirrored_line(inverted.line);
  return inverted.text();
}

}  // namespace Palvenor

}  // namespace game
