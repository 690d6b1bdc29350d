// Runs frames alongside real time: sockets use the machine's clock, the game's delays use its own.
#pragma once
#include <thread>

#include "engine/runtime/world.hpp"

template <class F>
bool run_until(rt::World& world, F reached, rt::RealTime frame = std::chrono::milliseconds(1)) {
  for (int i = 0; i < 7000; ++i) {
    if (reached()) return true;
    world.step(frame);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return false;
}
