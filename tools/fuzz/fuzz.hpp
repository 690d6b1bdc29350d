// Each target beside this file takes any bytes that the fuzzer makes up, and provides real ones to start from:
//   void take(const std::string& bytes);     std::vector<std::string> real_ones();
// An exception, a crash, an input that takes seconds, or a broken promise (`demand`) is a finding. The same bytes must
// have the same effect, whatever came before.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

void take(const std::string& bytes);
std::vector<std::string> real_ones();
void demand(bool holds, const std::string& promise);

// Frames that several clients send, one after the other. The fuzzer changes one frame at a time, or their order.
struct Word {
  std::uint8_t who = 0, after = 0;  // `after`: the pause before it, in quarters of a second
  std::string frame;
};
std::vector<Word> talk(const std::string& bytes);
std::string bytes_of(const std::vector<Word>& talk);
extern const bool takes_talks;  // each target says whether its bytes are one
