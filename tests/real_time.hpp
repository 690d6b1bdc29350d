// Runs frames alongside real time: sockets use the machine's clock, the game's delays use its own.
#pragma once
#include <thread>

#include "engine/runtime/world.hpp"

inline void step_in_real_time(rt::World& world, rt::RealTime frame = std::chrono::milliseconds(1)) {
  world.step(frame);
  std::this_thread::sleep_for(std::chrono::milliseconds(1));
}
