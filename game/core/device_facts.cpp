#include "game/core/device_facts.hpp"

#include "engine/platform/device.hpp"
#include "engine/script/calls.hpp"
#include "game/core/preference.hpp"

namespace game {

int& PalvGlobalVariables::Review_Earned = initially(0);
int& PalvGlobalVariables::MatchCountThisSession = initially(0);

std::string PalvenorSystemInfo::GetProcessorType() {
  const OfDevice<std::string> kept{"ProcessorType"};
  if (kept.get().empty()) kept.set(device::processor());
  return kept.get();
}

static int remembered(const OfDevice<int>& kept, int (*ask)()) {
  if (kept.get() <= 0) kept.set(ask());
  return kept.get();
}
int PalvenorSystemInfo::GetTotalRAMInMB() { return remembered({"TotalRAMInMB"}, device::memory_mb); }
int PalvenorSystemInfo::GetProcessorCount() { return remembered({"ProcessorCount"}, device::processors); }

bool PalvenorSystemInfo::IsUserChangedGraphicSetting() { return OfDevice<int>{"UserChangedGraphicSetting"}.exists(); }
int PalvenorSystemInfo::GetDeviceConfiguartion() {
  const OfDevice<int> kept{"DeviceConfiguartion"};
  if (!kept.exists()) kept.set(0);
  return kept.get();
}

SCRIPT_CALLS(PalvGlobalVariables, &PalvGlobalVariables::Review_Earned)

}  // namespace game
