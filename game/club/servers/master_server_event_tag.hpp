// Names of the master server's older event numbers, for people who read logs.
#pragma once
#include <optional>
#include <string>

namespace game {

struct MasterServerEventTag {
  static std::optional<std::string> GetTag(int event);  // nothing for a number that means nothing
};

}  // namespace game
