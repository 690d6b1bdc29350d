// Names of the master server's old event numbers, for readable logs.
#pragma once
#include <optional>
#include <string>

namespace game {

struct MasterServerEventTag {
  static std::optional<std::string> GetTag(int event);  // empty for an unknown number
};

}  // namespace game
