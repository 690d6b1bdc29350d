// PalvenorSystemInfo: facts about the device, which are read once and then kept in the preferences. Also two counters
// of this run.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

struct PalvenorSystemInfo {
  // ---- promised: the game itself calls none of these
  static std::string GetProcessorType();
  static int GetTotalRAMInMB();
  static int GetProcessorCount();
  static bool IsUserChangedGraphicSetting();
  static int GetDeviceConfiguartion();
  static int CheckAndGetDeviceConfigurationBasedOnSytemInfo() { return 0; }
};

struct ApplicationUtil {
  static constexpr int platform = 11;  // a phone
};

struct PalvGlobalVariables {
  static int& Review_Earned;  // 1: after a watched advert, a batter who is out may continue
  static int& MatchCountThisSession;
};

}  // namespace game
