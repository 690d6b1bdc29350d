// A test with a world of its own, and one way to wait in it. It fails if the world has reported an error.
#pragma once
#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <vector>

#include "engine/runtime/world.hpp"

struct WorldTest : testing::Test {
  rt::World world;
  rt::RealTime max_wait = std::chrono::minutes(1);  // of the world's time

  ~WorldTest() override { EXPECT_EQ(world.errors, std::vector<std::string>()); }

  // One frame. A fixture in which more than the game takes part lets everything run here.
  virtual void step() { world.step(rt::RealTime(std::chrono::seconds(1)) / 60); }

  // Runs frames until something has happened. False if it hasn't within this time.
  template <class F>
  bool until(F has_happened, rt::RealTime limit) {
    for (const rt::RealTime end = world.now.real + limit; world.now.real < end; step())
      if (has_happened()) return true;
    return bool(has_happened());
  }
  template <class F>
  bool until(F has_happened) {
    return until(has_happened, max_wait);
  }
};
