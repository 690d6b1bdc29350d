#include "engine/runtime/errors.hpp"

#include <deque>
#include <iostream>
#include <mutex>
#include <utility>

#include "engine/runtime/last_lines.hpp"

namespace rt {

namespace {
std::mutex writing;
Level least_written = Level::error;
std::string kept;
std::deque<std::string> lines;
}  // namespace

void log(Level level, std::string_view text) {
  std::lock_guard lock(writing);
  lines.emplace_back(text.substr(0, 400));
  if (lines.size() > 100) lines.pop_front();
  if (level >= Level::warning && kept.size() < 100'000) (kept += text) += '\n';
  if (level >= least_written) std::cerr << text << '\n';
}
void log_from(Level least) {
  std::lock_guard lock(writing);
  least_written = least;
}
std::string last_lines(int count) {
  std::lock_guard lock(writing);
  std::string all;
  for (std::size_t i = lines.size() - std::min(lines.size(), std::size_t(count)); i < lines.size(); ++i)
    (all += lines[i]) += '\n';
  return all;
}
std::string last_warnings() {
  std::lock_guard lock(writing);
  return std::exchange(kept, {});
}

}  // namespace rt
