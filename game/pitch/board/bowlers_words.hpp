// What the player who bowls reads after his ball: which choice of his did it, in a few words.
#pragma once
#include <string>

#include "game/pitch/board/verdict.hpp"
#include "game/pitch/bowling/bowlers_target.hpp"

namespace game {

struct BowlersWord {
  const char* what = "";
  Verdict verdict = Verdict::good;
  std::string why;
};
// `fielder` went for the ball.
BowlersWord word_on_runs(const BowlersChoice& choice, const std::string& fielder);
std::string why_he_is_out(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder);

}  // namespace game
