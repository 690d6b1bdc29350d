#include "game/core/device_facts.hpp"

#include "engine/platform/device.hpp"
#include "engine/script/calls.hpp"
#include "engine/storage/preferences.hpp"

namespace game {

int& PalvGlobalVariables::Review_Earned = initially(0);
int& PalvGlobalVariables::MatchCountThisSession = initially(0);

std::string PalvenorSystemInfo::GetProcessorType() {
  if (preferences::get_text("ProcessorType").empty()) preferences::set_text("ProcessorType", device::processor());
  return preferences::get_text("ProcessorType");
}

static int remembered(const char* key, int (*ask)()) {
  if (preferences::get_int(key) <= 0) preferences::set_int(key, ask());
  return preferences::get_int(key);
}
int PalvenorSystemInfo::GetTotalRAMInMB() { return remembered("TotalRAMInMB", device::memory_mb); }
int PalvenorSystemInfo::GetProcessorCount() { return remembered("ProcessorCount", device::processors); }

bool PalvenorSystemInfo::IsUserChangedGraphicSetting() { return preferences::has("UserChangedGraphicSetting"); }
int PalvenorSystemInfo::GetDeviceConfiguartion() {
  if (!preferences::has("DeviceConfiguartion")) preferences::set_int("DeviceConfiguartion", 0);
  return preferences::get_int("DeviceConfiguartion");
}

SCRIPT_CALLS(PalvGlobalVariables, &PalvGlobalVariables::Review_Earned)

}  // namespace game
