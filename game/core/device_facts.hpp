// PalvenorSystemInfo: facts about the device, asked once and then remembered in the preferences, and two counters of
// this run.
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
  static int& Review_Earned;  // 1: a watched advert may keep a batsman in
  static int& MatchCountThisSession;
};

}  // namespace game
