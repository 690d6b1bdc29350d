// The tests' program. Each test begins with the first values of all globals, without preferences, files and warnings,
// whatever ran before. With --turns the program takes its tests from a list on its input, one at a time, and shares it
// with others that do the same: what one of them has read, the next doesn't see.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string_view>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"

using namespace std::chrono_literals;

namespace {
struct Fresh : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    rt::reset_statics(), rt::preferences::forget(), rt::last_warnings();
    rt::disk_patience = 1min;  // on a busy machine files take their time
    const std::string kept = rt::player_folder();
    if (!kept.starts_with(std::filesystem::temp_directory_path().string())) return;  // a real player's
    for (auto& file : std::filesystem::directory_iterator(kept)) std::filesystem::remove_all(file);
  }
};
}  // namespace

int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  testing::UnitTest::GetInstance()->listeners().Append(new Fresh);
  if (count < 2 || words[1] != std::string_view("--turns")) return RUN_ALL_TESTS();

  constexpr unsigned patience = 300;  // seconds: one that hangs is killed, so that it gets named
  int failed = 0;
  for (char line[128]; ::read(STDIN_FILENO, line, sizeof line) == sizeof line;) {  // filled up with blanks
    alarm(patience);
    GTEST_FLAG_SET(filter, std::string(line, std::string_view(line, sizeof line).find(' ')));
    failed |= RUN_ALL_TESTS();
  }
  return failed;
}
