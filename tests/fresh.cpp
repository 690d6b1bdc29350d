// Each test begins with the first values of all globals, without preferences and warnings, whatever ran before it.
#include <gtest/gtest.h>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/storage/preferences.hpp"

namespace {
struct Fresh : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    rt::reset_statics(), rt::preferences::forget(), rt::last_warnings();
  }
};
const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new Fresh), true);
}  // namespace
