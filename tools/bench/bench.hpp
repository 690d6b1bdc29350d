// Shared by the parts of the benchmark.
#pragma once
#include <time.h>

#include <chrono>
#include <fstream>
#include <functional>
#include <iomanip>
#include <iostream>
#include <string>

using Clock = std::chrono::steady_clock;

inline double seconds_of(const std::function<void()>& work) {
  auto begin = Clock::now();
  work();
  return std::chrono::duration<double>(Clock::now() - begin).count();
}
inline double processor_time() {  // of this thread, so other load on the machine doesn't count
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
inline void print_result(const std::string& what, double value, const std::string& unit) {
  std::cout << std::left << std::setw(56) << what << std::right << std::setw(10) << std::fixed << std::setprecision(2)
            << value << " " << unit << "\n";
}

inline double peak_megabytes(const std::string& process = "self") {
  std::ifstream status("/proc/" + process + "/status");
  for (std::string word; status >> word;)
    if (word == "VmHWM:") {
      status >> word;
      return std::stod(word) / 1024;
    }
  return 0;
}

void measure_match_sound();
void measure_voice_chat(const std::string& host);
void measure_match();                 // with a picture
void measure_match_without_driver();  // while the driver draws nothing
