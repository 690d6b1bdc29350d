// PalvenorUtils: small helpers that every subsystem uses. Numbers and dates are written and read the same way on every
// device.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.hpp"
#include "game/core/date_time.hpp"

namespace game {

struct AssetSecurity;
class UtilityManager;

class PalvenorUtils {
 public:
  // The one encrypted store. Using it before the start of the game throws.
  struct SecureStore : std::shared_ptr<UtilityManager> {
    SecureStore(std::shared_ptr<UtilityManager> manager = {}) : shared_ptr(std::move(manager)) {}
    UtilityManager& operator*() const {
      if (!get()) throw RefusedState("The game hasn't started yet");
      return *get();
    }
    UtilityManager* operator->() const { return &**this; }
  };
  static SecureStore& utilityManager;
  static double& DoubleXPTime;  // minutes
  static double& InfiniteCardTime;
  static double& AdsCoolDownTime;
  static double& RematchLockTime;  // seconds
  static std::string& version;

  static void InitUtilityManager(const AssetSecurity& security);
  static void Log(const std::string& message);
  static void LogWarning(const std::string& message);
  static void EncryptTextToFile(const std::string& filePath, const std::string& contents);  // in the background

  // texts of servers and matches
  // Keeps empty fields.
  static std::vector<std::string> GetServerInfoAsStringArray(std::string_view message, char separator);
  static int IntParseFastFromString(std::string_view digits);  // unchecked: only for texts of digits
  // Counts UTF-16 units, but never cuts a character in two.
  static std::string ShortenString(const std::string& input, int length);
  static Vector3 StringToVector3(std::string_view text);  // "(1.5,0,-2)"

  // numbers for players: "12.5 K", "2 M"
  static std::string GetIntInThousandFormat(std::int64_t value);
  static std::string GetIntInMillionOrBillionFormat(std::int64_t value);
  static std::string GetIntInMillionOrBillionWithDecimalFormat(std::int64_t value);
  static int RoundToNearestTen(int value);

  // Seconds since 1970. Except in GetTimestamp, the moment's own time counts, whatever its time zone.
  static DateTime GetTimeAsDateTime(const std::string& seconds);  // throws if the text isn't a whole number
  static DateTime GetTimeAsDateTime(std::int64_t seconds);
  static std::int64_t GetEpochTime(const DateTime& moment);
  static double GetMinutesTillHour(int hour);

  static bool IsInternetAvailable();
  static bool IsInternetAvailableGamePlay();
  static int NetworkTypeConnection();                // 1 carrier, 0 local network, -1 none
  static bool& servers_are_local;                    // on this machine: no network is needed
  static void SetNetworkTypeConnection(int answer);  // for scripts: overrides the answer from now on
  static bool IsTestingBuild() { return false; }
  static void RefreshPlayerData();  // stores the app's version

  // Calls back once after a delay in game time. Start the routine on the object that it belongs to; it ends with that
  // object:
  //   start(PalvenorUtils::DelayedCallback(1, [this] { PlayLogoSound(); }));
  template <class F, class... T>
  static Routine DelayedCallback(Wait delay, F callBack, T... values) {
    co_await delay;
    callBack(values...);
  }
  template <class F, class... T>
  static Routine DelayedCallback(double delay, F callBack, T... values) {
    return DelayedCallback(seconds(delay), std::move(callBack), std::move(values)...);
  }

  // ---- promised: the game itself calls none of these
  static void ShowByteServerMessagLog(std::string_view message, const std::string& log1, bool status,
                                      const std::string& log2);
  static std::string GetServerStringFromList(const std::vector<std::string>& items);  // joined by '|'
  static Color ColorRGB(float r, float g, float b);                                   // 0 to 255
  static Color ColorRGBA(float r, float g, float b, float a);
  static int GetTimestampGMT(const DateTime& moment);
  static int GetTimestampWithoutLocaltime(const DateTime& moment);
  static int GetTimestamp(const DateTime& local);  // true UTC seconds of a local moment
  static int GetLowerLimitForCp();
  static int GetUpperLimitForCp();
  static int GetAbsoluteLowerLimitForCp() { return 0; }
  static int GetAbsoluteUpperLimitForCp() { return 110; }
  template <class T>
  static std::vector<T> RandomizeList(std::vector<T>& list) {  // leaves the given list empty
    std::vector<T> shuffled;
    while (!list.empty()) {
      const auto picked = list.begin() + random_int(0, int(list.size()));
      shuffled.push_back(std::move(*picked));
      list.erase(picked);
    }
    return shuffled;
  }
  static int RoundToUpwardsHundered(int value);
};

}  // namespace game
