// Errors that game code throws and catches by type, and the log.
#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace rt {

struct BadArgument : std::invalid_argument {
  BadArgument(std::string name, const std::string& message)
      : invalid_argument(message + " (" + name + ")"), argument(std::move(name)) {}
  std::string argument;
};
struct KeyNotFound : std::out_of_range {
  using out_of_range::out_of_range;
};
struct DuplicateKey : std::invalid_argument {
  using invalid_argument::invalid_argument;
};
struct RefusedState : std::logic_error {  // the object isn't ready for this now
  using logic_error::logic_error;
};

enum class Level { info, warning, error };
void log(Level level, std::string_view text);  // thread-safe; written to stderr from level `set_log_level` on
inline void log(std::string_view text) { log(Level::info, text); }
void set_log_level(Level level);
std::string last_warnings();  // warnings and errors since the last call, for tests

}  // namespace rt
