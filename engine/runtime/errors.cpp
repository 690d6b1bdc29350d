#include "engine/runtime/errors.hpp"

#include <iostream>
#include <mutex>
#include <utility>

namespace rt {

namespace {
std::mutex writing;
Level least_written = Level::error;
std::string kept;
}  // namespace

void log(Level level, std::string_view text) {
  std::lock_guard lock(writing);
  if (level >= Level::warning && kept.size() < 100'000) (kept += text) += '\n';
  if (level >= least_written) std::cerr << text << '\n';
}
void log_from(Level least) {
  std::lock_guard lock(writing);
  least_written = least;
}
std::string last_warnings() {
  std::lock_guard lock(writing);
  return std::exchange(kept, {});
}

}  // namespace rt
