// AllDeliveries2: the present ball, in a right-hander's frame, and functions about it. It is set before
// EVENT_START_NEW_DELIVERY is raised and stays until the next delivery.
#pragma once
#include <array>
#include <string>

#include "game/pitch/bowling/catalogue_ball.hpp"

namespace game {

namespace Palvenor {

struct AllDeliveries2 {
  static DeliveryLogicAsset2& rightySelectedDelivery;
  static const std::array<int, 28> invertedBpcLines, actualBpcLines;
  static int mirrored_line(int line);  // 27 - line

  static void Initialize();
  // Throws KeyNotFound and keeps the old selection if the key is unknown.
  static void SetRightySelectedDelivery(const std::string& deliveryKey);
  static DeliveryLogicAsset2 GetSelectedDelivery() { return rightySelectedDelivery; }
  static std::string GetDeliveryKey() { return rightySelectedDelivery.key; }
  static int GetReleasePointIndex() { return rightySelectedDelivery.GetReleasePointIndex(); }
  static int GetDeliveryType() { return rightySelectedDelivery.GetDeliveryType(); }
  static std::string GetDeliveryDescription(int deliveryType);
  // The name of a ball that bends the opposite way, else empty.
  static std::string surprise_name(const std::string& key);
  static std::string GetDt_Rp_LineLength();  // the key of its flight clip and of the swipe that bowls it: "0_1_17"

  static Vector3 GetKeeperPoint() { return rightySelectedDelivery.keeperPoint; }
  static Vector3 GetKeeperPointBasedOnBatsmanType(bool isRighty);
  static int GetStumpIndex() { return rightySelectedDelivery.stumpIndex; }
  static int GetStumpIndexBasedOnBatsmanType(bool isRighty);

  static std::string GetBpcKey() { return rightySelectedDelivery.GetBpKey(); }
  static std::string GetBpcKey(const std::string& key);
  static int GetBpcLine(const std::string& pitchPoint);
  static int GetBpcLength();
  static std::string GetBpcLength(const std::string& pitchPoint);
  static Vector3 GetLengthIndicatorBasedOnBpcLineAndLength();  // the pitch point, for the present striker
  static Vector3 GetGroundLevelLengthBasedOnBpcLength();

  // ---- promised: the game itself calls none of these
  static std::string GetDeliveryDescriptionType() { return GetDeliveryDescription(GetDeliveryType()); }
  static void SetCorrectedCpLineForBatsman(int cpLine) { rightySelectedDelivery.cpLine = cpLine; }
  static bool IsBallWide() { return false; }
  // With the mirrored line, from the present bowler's release point.
  static std::string CalculateActualDeliveryKey(const std::string& key);
};

}  // namespace Palvenor

using Palvenor::AllDeliveries2;

}  // namespace game
