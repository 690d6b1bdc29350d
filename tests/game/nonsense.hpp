// Invalid frames: random bytes, and good frames that were cut or changed.
#pragma once
#include <random>
#include <string>

namespace game {

class Nonsense {
 public:
  std::string like(const std::string& good) {
    std::string frame = good.substr(0, chance_() % (good.size() + 1));
    if (chance_() % 3 == 0) frame.assign(chance_() % 200, 0);
    for (int changes = int(chance_() % 4); changes > 0 && !frame.empty(); --changes)
      frame[chance_() % frame.size()] = char(chance_());
    if (chance_() % 3 == 0)
      for (char& byte : frame) byte = char(chance_());
    return frame;
  }

 private:
  std::mt19937 chance_{5};
};

}  // namespace game
