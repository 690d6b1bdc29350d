#include "game/core/date_time.hpp"

#include <chrono>
#include <cstdio>
#include <ctime>

#include "engine/engine.hpp"

namespace game {

namespace {

constexpr std::int64_t epoch_seconds = 62'135'596'800;  // from 0001-01-01 to 1970-01-01

std::int64_t local_offset(std::int64_t utc_seconds) {
  const std::time_t moment = utc_seconds;
  std::tm parts{};
  return localtime_r(&moment, &parts) ? parts.tm_gmtoff : 0;
}

}  // namespace

DateTime DateTime::utc_now() {
  const auto since_epoch = rt::now().utc.time_since_epoch();
  return {std::chrono::duration_cast<std::chrono::nanoseconds>(since_epoch).count() / 100 +
              epoch_seconds * ticks_per_second,
          Kind::utc};
}

DateTime DateTime::now() { return utc_now().to_local(); }

DateTime DateTime::to_local() const {
  return {ticks + local_offset(ticks / ticks_per_second - epoch_seconds) * ticks_per_second, Kind::local};
}

DateTime DateTime::epoch(Kind kind) { return {epoch_seconds * ticks_per_second, kind}; }

DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second, Kind kind) {
  using namespace std::chrono;
  const sys_days days = std::chrono::year(year) / month / day;
  const auto seconds = std::int64_t(days.time_since_epoch().count()) * 86400 + hour * 3600 + minute * 60 + second;
  return {(seconds + epoch_seconds) * ticks_per_second, kind};
}

std::string DateTime::text() const {
  using namespace std::chrono;
  const auto seconds = ticks / ticks_per_second - epoch_seconds;
  const year_month_day day(sys_days(days(int(std::int64_t(ticks / ticks_per_second) / 86400 - epoch_seconds / 86400))));
  const int second_of_day = int((seconds % 86400 + 86400) % 86400);
  char text[32];
  std::snprintf(text, sizeof text, "%02u/%02u/%04d %02d:%02d:%02d", unsigned(day.month()), unsigned(day.day()),
                int(day.year()), second_of_day / 3600, second_of_day / 60 % 60, second_of_day % 60);
  return text;
}

std::optional<DateTime> DateTime::read(std::string_view text) {
  int month, day, year, hour, minute, second, length = 0;
  const std::string whole(text);
  if (whole.find_first_not_of("0123456789/: ") != whole.npos) return {};  // sscanf would count a sign as a digit
  if (std::sscanf(whole.c_str(), "%2d/%2d/%4d %2d:%2d:%2d%n", &month, &day, &year, &hour, &minute, &second, &length) !=
          6 ||
      length != int(whole.size()))
    return {};
  if (!std::chrono::year_month_day(std::chrono::year(year) / month / day).ok() || hour > 23 || minute > 59 ||
      second > 59)
    return {};
  return of(year, month, day, hour, minute, second);
}

}  // namespace game
