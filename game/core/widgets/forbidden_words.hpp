// PalvProfanityManager: checks whether others may see a name that a player has typed. The lists are in
// data/forbidden_words.
#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace game {

struct PalvProfanityManager {
  static constexpr int BadwordManager = 2, DomManager = 4, CapsManager = 8, PuncManager = 16;  // bits of a check
  static constexpr std::array<const char*, 4> Sources{"english", "_global", "_emoji", "iana"};
  static std::vector<std::string>& badWords;  // what the last IsBadWord found

  static bool IsBadWord(const std::string& text);
  static std::vector<std::string> GetBadWordList(const std::string& text);
};

}  // namespace game
