// AllDeliveries2: the ball being played, kept as bowled to a right-hander, and the questions about it. It is set before
// EVENT_START_NEW_DELIVERY is raised and stays until the next one.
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
  static void SetRightySelectedDelivery(const std::string& deliveryKey);  // KeyNotFound: the selection stays
  static DeliveryLogicAsset2 GetSelectedDelivery() { return rightySelectedDelivery; }
  static std::string GetDeliveryKey() { return rightySelectedDelivery.key; }
  static int GetReleasePointIndex() { return rightySelectedDelivery.GetReleasePointIndex(); }
  static int GetDeliveryType() { return rightySelectedDelivery.GetDeliveryType(); }
  static std::string GetDeliveryDescription(int deliveryType);
  static std::string surprise(const std::string& key);  // the name of a ball that bends opposite to usual; else nothing
  static std::string GetDt_Rp_LineLength();  // the key of its flight clip, "0_1_17": also the swipe that bowls it

  static Vector3 GetKeeperPoint() { return rightySelectedDelivery.keeperPoint; }
  static Vector3 GetKeeperPointBasedOnBatsmanType(bool isRighty);
  static int GetStumpIndex() { return rightySelectedDelivery.stumpIndex; }
  static int GetStumpIndexBasedOnBatsmanType(bool isRighty);

  static std::string GetBpcKey() { return rightySelectedDelivery.GetBpKey(); }
  static std::string GetBpcKey(const std::string& key);
  static int GetBpcLine(const std::string& pitchPoint);
  static int GetBpcLength();
  static std::string GetBpcLength(const std::string& pitchPoint);
  static Vector3 GetLengthIndicatorBasedOnBpcLineAndLength();  // where it pitches, for the present striker
  static Vector3 GetGroundLevelLengthBasedOnBpcLength();

  // ---- promised: the game itself calls none of these
  static std::string GetDeliveryDescriptionType() { return GetDeliveryDescription(GetDeliveryType()); }
  static void SetCorrectedCpLineForBatsman(int cpLine) { rightySelectedDelivery.cpLine = cpLine; }
  static bool IsBallWide() { return false; }
  static std::string CalculateActualDeliveryKey(const std::string& key);  // mirrored in line, from the present bowler
};

}  // namespace Palvenor

using Palvenor::AllDeliveries2;

}  // namespace game
