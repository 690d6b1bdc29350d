// A moment of the calendar: the time on a clock, and which clock it is. Differences compare the times only, not the
// clocks.
#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game {

struct DateTime {
  enum class Kind { unspecified, utc, local };
  static constexpr std::int64_t ticks_per_second = 10'000'000;  // ticks are 100 ns long

  std::int64_t ticks = 0;  // since 0001-01-01 00:00:00
  Kind kind = Kind::unspecified;

  static DateTime now();  // the device's local time
  static DateTime utc_now();
  static DateTime epoch(Kind kind = Kind::unspecified);  // 1970-01-01 00:00:00
  static DateTime of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                     Kind kind = Kind::unspecified);

  DateTime plus_seconds(double seconds) const { return {ticks + std::int64_t(seconds * ticks_per_second), kind}; }
  DateTime to_local() const;  // treats this moment as UTC
  int hour() const { return int(ticks / (3600 * ticks_per_second) % 24); }
  DateTime date() const { return {ticks - ticks % (86400 * ticks_per_second), kind}; }
  double operator-(const DateTime& other) const { return double(ticks - other.ticks) / ticks_per_second; }  // seconds
  auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
  bool operator==(const DateTime& other) const { return ticks == other.ticks; }

  std::string text() const;  // "12/24/2026 18:05:09", in every language setting
  static std::optional<DateTime> read(std::string_view text);
};

}  // namespace game
