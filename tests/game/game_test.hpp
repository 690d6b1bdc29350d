// A fresh world, first values in all globals, and preferences that no other test sees.
#pragma once
#include <gtest/gtest.h>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/preferences.hpp"

namespace game {

struct GameTest : testing::Test {
  struct Fresh {
    Fresh() { reset_statics(), preferences::forget(); }
  } fresh;
  World world;
  ~GameTest() override { preferences::forget(); }
};

}  // namespace game
