// What the player who bowls reads after his ball: which choice of his did it, in a few words.
#pragma once
#include <string>

#include "game/pitch/board/verdict.hpp"

namespace game {

struct BowlersWord {
  const char* what = "";
  Verdict verdict = Verdict::good;
  std::string why;
};
BowlersWord word_on_runs(const std::string& fielder);  // who went for the ball
std::string why_he_is_out(bool caught, bool dive, const std::string& fielder);

}  // namespace game
