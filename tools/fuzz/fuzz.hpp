// Each target beside this file takes whatever bytes the compiler's fuzzer makes up, and says with which it begins:
//   void take(const std::string& bytes);     std::vector<std::string> real_ones();
// Whatever it throws, breaks or takes seconds for is a finding, and so is a promise that doesn't hold (`demand`). The
// same bytes do the same whatever came before.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

void take(const std::string& bytes);
std::vector<std::string> real_ones();
void demand(bool holds, const std::string& promise);

// What several say on their links, one after the other. The fuzzer changes one frame at a time, or their order.
struct Word {
  std::uint8_t who = 0, after = 0;  // `after`: how long the others were silent, in quarters of a second
  std::string frame;
};
std::vector<Word> talk(const std::string& bytes);
std::string bytes_of(const std::vector<Word>& talk);
extern const bool takes_talks;  // each target says whether its bytes are one
