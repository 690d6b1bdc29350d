// PalvenorSystemInfo: facts about the device, asked once and then remembered in the preferences, and two counters of
// this run.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

struct PalvenorSystemInfo {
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
  static inline int& Review_Earned = initially(0);  // 1: a watched advert may keep a batsman in
  static inline int& MatchCountThisSession = initially(0);
};

}  // namespace game
