// Short texts for the bowling player: what the chosen place brought, and what to do next time.
#pragma once
#include <string>

#include "game/pitch/bowling/bowlers_target.hpp"

namespace game {

std::string advice_for_bowler(const BowlersChoice& choice);  // after a ball without a wicket; may be empty
std::string wicket_feedback(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder);

}  // namespace game
