// Invalid frames: random bytes, and good frames that were cut or changed.
#pragma once
#include <random>
#include <string>

namespace game {

class FrameCorrupter {
 public:
  std::string corrupted(const std::string& valid) {
    std::string frame = valid.substr(0, random_() % (valid.size() + 1));
    if (random_() % 3 == 0) frame.assign(random_() % 200, 0);
    for (int changes = int(random_() % 4); changes > 0 && !frame.empty(); --changes)
      frame[random_() % frame.size()] = char(random_());
    if (random_() % 3 == 0)
      for (char& byte : frame) byte = char(random_());
    return frame;
  }

 private:
  std::mt19937 random_{5};
};

}  // namespace game
