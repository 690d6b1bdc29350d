// What the player who bowls reads after his ball: which choice of his did it, in a few words.
#pragma once
#include <string>

#include "game/pitch/bowling/bowlers_target.hpp"

namespace game {

// `fielder` went for the ball. Nothing if it hardly mattered where he had bowled.
std::string what_his_choice_did(const BowlersChoice& choice, const std::string& fielder);
std::string why_he_is_out(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder);

}  // namespace game
