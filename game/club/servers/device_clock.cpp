#include "game/club/servers/device_clock.hpp"

#include <cstdio>

#include "game/core/small_helpers.hpp"

namespace game {

int& ServerTime::deltatimeRelate_MS = initially(0);
int& ServerTime::deltatimeRelate_GS = initially(0);
int& ServerTime::gameStartServerTime_MS = initially(0);
int& ServerTime::gameStartServerTime_GS = initially(0);

std::int64_t ServerTime::GetUtcTimeInLong() {
  return std::chrono::floor<std::chrono::seconds>(now().utc).time_since_epoch().count();
}
std::string ServerTime::GetUtcTime() { return std::to_string(GetUtcTimeInLong()); }

int ServerTime::GetDeviceUtcTime() {
  const int seconds = int(GetUtcTimeInLong());
  PalvenorUtils::Log("Device time:-" + std::to_string(seconds));
  return seconds;
}

void ServerTime::CalculateDeltatime_MS(int server_seconds) {
  deltatimeRelate_MS = GetDeviceUtcTime() - server_seconds;
  PalvenorUtils::Log("deltatimeRelate_MS:-" + std::to_string(deltatimeRelate_MS));
}
void ServerTime::CalculateDeltatime_GS(int server_seconds) { deltatimeRelate_GS = GetDeviceUtcTime() - server_seconds; }

void ServerTime::ConvertTimeFormatTOUtc(const std::string& moment) {
  int year, month, day, hour, minute, second, offset_hours = 0, offset_minutes = 0;
  char sign = '+';
  if (std::sscanf(moment.c_str(), "%4d-%2d-%2d%*c%2d:%2d:%2d %c%2d:%2d", &year, &month, &day, &hour, &minute, &second,
                  &sign, &offset_hours, &offset_minutes) < 6)
    throw BadArgument(moment, "is no moment");
  const auto local_seconds = PalvenorUtils::GetEpochTime(DateTime::of(year, month, day, hour, minute, second));
  gameStartServerTime_MS = int(local_seconds - (sign == '-' ? -1 : 1) * (offset_hours * 3600 + offset_minutes * 60));
  CalculateDeltatime_MS(gameStartServerTime_MS);
  PalvenorUtils::Log("GetAdjusted Server Time:-" + std::to_string(GetAdjustedTimeUtc_MS()));
}

}  // namespace game
