// The test program. It resets all globals, preferences, files and warnings before each test. With --turns it reads the
// names of its tests from standard input, one at a time. Several processes can share that list, because each line is
// read only once.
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
struct ResetBeforeEachTest : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    rt::reset_statics();
    rt::preferences::clear_store();
    rt::last_warnings();
    rt::disk_timeout = 1min;  // files may be slow on a busy machine
    const std::string folder = rt::player_folder();
    if (!folder.starts_with(std::filesystem::temp_directory_path().string())) return;  // a real player's folder
    std::error_code busy;  // a program that a test has started may still write there
    for (auto& file : std::filesystem::directory_iterator(folder)) std::filesystem::remove_all(file, busy);
  }
};
}  // namespace

int main(int word_count, char** arguments) {
  testing::InitGoogleTest(&word_count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new ResetBeforeEachTest);
  if (word_count < 2 || arguments[1] != std::string_view("--turns")) return RUN_ALL_TESTS();

  constexpr unsigned timeout_seconds = 300;  // until a hanging test is killed, and so reported
  int failed = 0;
  for (char line[128]; ::read(STDIN_FILENO, line, sizeof line) == sizeof line;) {  // padded with spaces
    alarm(timeout_seconds);
    GTEST_FLAG_SET(filter, std::string(line, std::string_view(line, sizeof line).find(' ')));
    failed |= RUN_ALL_TESTS();
  }
  return failed;
}
