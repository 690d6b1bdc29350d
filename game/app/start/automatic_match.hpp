// Matches that the program starts by itself, and messages about matches that ended without the player.
#pragma once
#include "engine/engine.hpp"

namespace game {

// Call this after the start of the game. With --match, plays that match and ends. Without a window and a script, plays
// one match against the bot.
void start_automatic_match(bool headless, bool scripted);

// Whether the player signs in at the master server first. Matches against the bot that the program starts by itself
// need no server.
bool needs_servers(bool headless, bool scripted);

// Whether a new player begins with the tutorial. False if the options ask for a match or the menu.
bool starts_with_tutorial(bool headless, bool scripted);

// Returns to a match that is still running after the game ended during it, as soon as the menu is open.
void return_to_match(bool with_friend);
// For a match that the player left for the menu while its result was only known to the server.
Task<> restart_for_match_result();

// For a player who returned too late to a match.
Task<> show_leaving_cost(int trophies, std::int64_t coins);
Task<> show_quest_rewards(int coins, int gems);  // rewards that the player hadn't collected

}  // namespace game
