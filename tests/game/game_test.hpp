// A fresh world. Globals and preferences are new, too: tests/main.cpp
#pragma once
#include <gtest/gtest.h>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/preferences.hpp"

namespace game {

struct GameTest : testing::Test {
  World world;
};

}  // namespace game
