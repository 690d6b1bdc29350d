#include "game/core/small_helpers.hpp"

#include "engine/platform/device.hpp"
#include "engine/script/calls.hpp"
#include "engine/storage/preferences.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/game_log.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/preference.hpp"

namespace game {

PalvenorUtils::SecureStore& PalvenorUtils::utilityManager = initially();
double& PalvenorUtils::DoubleXPTime = initially(60);
double& PalvenorUtils::InfiniteCardTime = initially(60);
double& PalvenorUtils::AdsCoolDownTime = initially(7);
double& PalvenorUtils::RematchLockTime = initially(7);
std::string& PalvenorUtils::version = initially("API_VERSION");
bool& PalvenorUtils::servers_are_local = initially(true);

void PalvenorUtils::InitUtilityManager(const AssetSecurity& security) {
  auto manager = std::make_shared<UtilityManager>();
  manager->SetSecurityForEncription(security.IV, security.KEY, security.IV_SIZE, security.KEY_SIZE);
  utilityManager = manager;
  PalvenorCustomLog::Init();
}

void PalvenorUtils::Log(const std::string& message) { PalvenorCustomLog::Log(message); }
void PalvenorUtils::LogWarning(const std::string& message) { PalvenorCustomLog::LogWarning(message); }

void PalvenorUtils::ShowByteServerMessagLog(std::string_view message, const std::string& log1, bool status,
                                            const std::string& log2) {
  if (!engine_log_enabled()) return;
  PalvenorCustomLog::Log(log1 + true_false(status) + log2 + std::string(message));
}

void PalvenorUtils::EncryptTextToFile(const std::string& filePath, const std::string& contents) {
  utilityManager->FileWriteSecureAsync(filePath, contents);
}

// ---- texts

std::vector<std::string> PalvenorUtils::GetServerInfoAsStringArray(std::string_view message, char separator) {
  const auto fields = split_all(message, separator);
  return {fields.begin(), fields.end()};
}

std::string PalvenorUtils::GetServerStringFromList(const std::vector<std::string>& items) {
  std::string joined = items.at(0);
  for (std::size_t i = 1; i < items.size(); ++i) joined += '|' + items[i];
  return joined;
}

int PalvenorUtils::IntParseFastFromString(std::string_view digits) {
  std::uint32_t value = 0;  // unsigned, so that it may overflow
  for (char16_t digit : to_utf16(digits)) value = value * 10 + (digit - 48u);
  return int(value);
}

std::string PalvenorUtils::ShortenString(const std::string& input, int length) {
  if (length < 0) throw BadArgument("length", "A text can't be shortened to less than nothing");
  auto units = to_utf16(input);
  if (units.size() < std::size_t(length)) return input;
  const bool inside_character = length > 0 && std::size_t(length) < units.size() && (units[length] & 0xFC00) == 0xDC00;
  return to_utf8(std::u16string_view(units).substr(0, length - inside_character));
}

Vector3 PalvenorUtils::StringToVector3(std::string_view text) {
  if (text.starts_with('(') && text.ends_with(')')) text = text.substr(1, text.size() - 2);
  const auto fields = split(text);
  Vector3 v;
  if (fields.size() < 3 || !read_value(fields[0], v.x) || !read_value(fields[1], v.y) || !read_value(fields[2], v.z))
    throw BadArgument(std::string(text), "Not a vector");
  return v;
}

// ---- numbers

std::string PalvenorUtils::GetIntInThousandFormat(std::int64_t value) {
  if (value < 1000) return std::to_string(value);
  if (value % 1000 == 500) return decimal(float(value / 1000) + 0.5f) + " K";
  return std::to_string(value / 1000) + " K";
}

std::string PalvenorUtils::GetIntInMillionOrBillionFormat(std::int64_t value) {
  if (value >= 1'000'000'000) return std::to_string(value / 1'000'000'000) + " B";
  if (value >= 1'000'000) return std::to_string(value / 1'000'000) + " M";
  return std::to_string(value);
}

std::string PalvenorUtils::GetIntInMillionOrBillionWithDecimalFormat(std::int64_t value) {
  if (value >= 1'000'000'000) return GetIntInMillionOrBillionFormat(value);
  if (value == 1'750'000) return "1.75 M";
  if (value == 2'500'000) return "2.5 M";
  if (value == 3'750'000) return "3.75 M";
  return std::to_string(value / 1'000'000) + " M";
}

int PalvenorUtils::RoundToNearestTen(int value) {
  const int remainder = value % 10;
  if (remainder == 0) return value;
  return remainder < 5 ? value - remainder : value - remainder + 10;
}

int PalvenorUtils::RoundToUpwardsHundered(int value) {
  const int remainder = value % 100;
  return remainder == 0 ? value : value - remainder + 100;
}

Color PalvenorUtils::ColorRGB(float r, float g, float b) { return {r / 255, g / 255, b / 255, 1}; }
Color PalvenorUtils::ColorRGBA(float r, float g, float b, float a) { return {r / 255, g / 255, b / 255, a / 255}; }

// ---- time

DateTime PalvenorUtils::GetTimeAsDateTime(const std::string& seconds) {
  if (seconds.empty()) return GetTimeAsDateTime(std::int64_t(0));
  const auto parts = split(seconds, ' ');
  std::int64_t value = 0;
  if (parts.size() != 1 || !read_value(parts[0].substr(parts[0].starts_with('+')), value))
    throw BadArgument(seconds, "Not a whole number of seconds");
  return GetTimeAsDateTime(value);
}

DateTime PalvenorUtils::GetTimeAsDateTime(std::int64_t seconds) {
  return {DateTime::epoch().ticks + seconds * DateTime::ticks_per_second, DateTime::Kind::unspecified};
}

std::int64_t PalvenorUtils::GetEpochTime(const DateTime& moment) {
  return (moment.ticks - DateTime::epoch().ticks) / DateTime::ticks_per_second;
}

int PalvenorUtils::GetTimestampGMT(const DateTime& moment) { return int(GetEpochTime(moment)); }
int PalvenorUtils::GetTimestampWithoutLocaltime(const DateTime& moment) { return int(GetEpochTime(moment)); }
int PalvenorUtils::GetTimestamp(const DateTime& local) {
  return int(local - DateTime::epoch(DateTime::Kind::utc).to_local());
}

double PalvenorUtils::GetMinutesTillHour(int hour) {
  const auto now = DateTime::now();
  auto target = now.date().plus_seconds(hour * 3600.0);
  if (now.hour() >= hour) target = target.plus_seconds(86400);
  return (target - now) / 60;
}

// ---- the device

bool PalvenorUtils::IsInternetAvailable() {
  if (IsInternetAvailableGamePlay()) return true;
  Log("Error. Check internet connection!");
  return false;
}
bool PalvenorUtils::IsInternetAvailableGamePlay() { return NetworkTypeConnection() >= 0; }
static std::optional<int>& scripted_network = initially();
void PalvenorUtils::SetNetworkTypeConnection(int answer) { scripted_network = answer; }
int PalvenorUtils::NetworkTypeConnection() {
  if (scripted_network) return *scripted_network;
  return servers_are_local ? 0 : int(device::network());
}

void PalvenorUtils::RefreshPlayerData() {
  const std::string line = "PalvenorUtils : Refreshing Player Data  Version Number ";
  const DevicePreference<std::string> last_version{version};
  const auto stored = last_version.get();
  Log(line + stored);
  if (stored == device::app_version()) return;
  last_version.set(device::app_version());
  preferences::save();
  engine_log(line + device::app_version());
}

int PalvenorUtils::GetLowerLimitForCp() { return PalvenorConfig::IS_RIGHTY_BATSMAN ? 30 : 0; }
int PalvenorUtils::GetUpperLimitForCp() { return PalvenorConfig::IS_RIGHTY_BATSMAN ? 110 : 80; }

static float script_time_scale(float scale) {
  time_scale(scale);
  return scale;
}
static Vector3 read_vector(const std::string& text) { return PalvenorUtils::StringToVector3(text); }
static const bool calls =
    detail::script_calls<PalvenorUtils>("PalvenorUtils", "TimeScale, StringToVector3", script_time_scale, read_vector);
SCRIPT_CALLS(PalvenorUtils, &PalvenorUtils::GetIntInThousandFormat, &PalvenorUtils::GetIntInMillionOrBillionFormat,
             &PalvenorUtils::RoundToNearestTen, &PalvenorUtils::ShortenString, &PalvenorUtils::SetNetworkTypeConnection,
             &PalvenorUtils::NetworkTypeConnection, &PalvenorUtils::IsInternetAvailable)

}  // namespace game
