// ServerTime: the device's clock in UTC seconds since 1970: it stamps records and the keys of a match's balls.
// Countdowns of the menus go by MinimiseTimer instead, which no setting of the device moves.
#pragma once
#include "engine/engine.hpp"

namespace game {

class ServerTime {
 public:
  static int GetDeviceUtcTime();
  static std::string GetUtcTime();
  static std::int64_t GetUtcTimeInLong();

  // How far the device is ahead of the master server and of the game server, when each last told its time.
  static int& deltatimeRelate_MS;
  static int& deltatimeRelate_GS;
  static int& gameStartServerTime_MS;
  static int& gameStartServerTime_GS;
  static void CalculateDeltatime_MS(int server_seconds);
  static int GetAdjustedTimeUtc_MS() { return GetDeviceUtcTime() - deltatimeRelate_MS; }

  // ---- promised: the game itself calls none of these
  static void CalculateDeltatime_GS(int server_seconds);
  static int GetAdjustedTimeUtc_GS() { return GetDeviceUtcTime() - deltatimeRelate_GS; }
  static void ConvertTimeFormatTOUtc(const std::string& moment);  // "2026-12-24T18:05:09+05:30"
};

}  // namespace game
