// ServerTime: the device's clock in UTC seconds since 1970. It stamps records and the keys of a match's balls. Menu
// countdowns use MinimiseTimer instead, which doesn't depend on the device's settings.
#pragma once
#include "engine/engine.hpp"

namespace game {

class ServerTime {
 public:
  static int GetDeviceUtcTime();
  static std::string GetUtcTime();
  static std::int64_t GetUtcTimeInLong();

  // Seconds that the device is ahead of the master server and the game server, measured when each last sent its time.
  static int& deltatimeRelate_MS;
  static int& deltatimeRelate_GS;
  static int& gameStartServerTime_MS;
  static int& gameStartServerTime_GS;  // promised: never read
  static void CalculateDeltatime_MS(int server_seconds);
  static int GetAdjustedTimeUtc_MS() { return GetDeviceUtcTime() - deltatimeRelate_MS; }

  // ---- promised: the game itself calls none of these
  static void CalculateDeltatime_GS(int server_seconds);
  static int GetAdjustedTimeUtc_GS() { return GetDeviceUtcTime() - deltatimeRelate_GS; }
  static void ConvertTimeFormatTOUtc(const std::string& moment);  // like "2026-12-24T18:05:09+05:30"
};

}  // namespace game
