// Short texts for the bowling player: how the chosen place influenced the ball.
#pragma once
#include <string>

#include "game/pitch/bowling/bowlers_target.hpp"

namespace game {

// `fielder` went for the ball. Empty if the place hardly mattered.
std::string what_his_choice_did(const BowlersChoice& choice, const std::string& fielder);
std::string why_he_is_out(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder);

}  // namespace game
