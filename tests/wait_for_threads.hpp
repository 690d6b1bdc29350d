// For tests that run a game faster than real time over real links. The links have threads of their own, and on a busy
// machine the game would take their delay for seconds of silence.
#pragma once
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

// Returns when all other threads sleep. Everything that was sent has then arrived.
inline void wait_for_other_threads() {
  const auto is_other_thread_running = [] {
    for (auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
      if (thread.path().filename() == std::to_string(::gettid())) continue;
      std::string state;
      std::ifstream(thread.path() / "stat") >> state >> state >> state;  // number, (name), state
      if (state == "R" || state == "D") return true;
    }
    return false;
  };
  for (int tries = 0; tries < 10'000 && is_other_thread_running(); ++tries)
    std::this_thread::sleep_for(std::chrono::microseconds(50));
}
