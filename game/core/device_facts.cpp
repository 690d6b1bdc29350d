#include "game/core/device_facts.hpp"

#include "engine/platform/device.hpp"
#include "engine/script/calls.hpp"
#include "game/core/preference.hpp"

namespace game {

int& PalvGlobalVariables::Review_Earned = initially(0);
int& PalvGlobalVariables::MatchCountThisSession = initially(0);

std::string PalvenorSystemInfo::GetProcessorType() {
  const DevicePreference<std::string> stored{"ProcessorType"};
  if (stored.get().empty()) stored.set(device::processor());
  return stored.get();
}

static int cached_fact(const DevicePreference<int>& stored, int (*query_device)()) {
  if (stored.get() <= 0) stored.set(query_device());
  return stored.get();
}
int PalvenorSystemInfo::GetTotalRAMInMB() { return cached_fact({"TotalRAMInMB"}, device::memory_mb); }
int PalvenorSystemInfo::GetProcessorCount() { return cached_fact({"ProcessorCount"}, device::processors); }

bool PalvenorSystemInfo::IsUserChangedGraphicSetting() {
  return DevicePreference<int>{"UserChangedGraphicSetting"}.exists();
}
int PalvenorSystemInfo::GetDeviceConfiguartion() {
  const DevicePreference<int> stored{"DeviceConfiguartion"};
  if (!stored.exists()) stored.set(0);
  return stored.get();
}

SCRIPT_CALLS(PalvGlobalVariables, &PalvGlobalVariables::Review_Earned)

}  // namespace game
