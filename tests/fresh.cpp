// Each test begins with the first values of all globals, without preferences, files and warnings, whatever ran before.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"

namespace {
struct Fresh : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    rt::reset_statics(), rt::preferences::forget(), rt::last_warnings();
    const std::string kept = rt::player_folder();
    if (!kept.starts_with(std::filesystem::temp_directory_path().string())) return;  // a real player's
    for (auto& file : std::filesystem::directory_iterator(kept)) std::filesystem::remove_all(file);
  }
};
const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new Fresh), true);
}  // namespace
