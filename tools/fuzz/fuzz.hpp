// Each target beside this file takes any bytes that the fuzzer makes up, and provides real ones to start from:
//   void run_input(const std::string& bytes);     std::vector<std::string> real_inputs();
// An exception, a crash, an input that takes seconds, or a broken promise (`require`) is a finding. The same bytes must
// have the same effect, whatever came before.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

void run_input(const std::string& bytes);
std::vector<std::string> real_inputs();
void require(bool condition, const std::string& promise);

// Frames that several clients send, one after the other. The fuzzer changes one frame at a time, or their order.
struct ClientFrame {
  std::uint8_t client = 0, pause = 0;  // `pause`: the pause before it, in quarters of a second
  std::string bytes;
};
std::vector<ClientFrame> split_frames(const std::string& bytes);
std::string join_frames(const std::vector<ClientFrame>& frames);
extern const bool has_client_frames;  // each target says whether its bytes are one
