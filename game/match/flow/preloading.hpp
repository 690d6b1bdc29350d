// Loads the first pictures of a match during the search for an opponent, so that the match starts without delay.
#pragma once

namespace game {

bool preload_stadium();                // also loads the player's own team; false: not ready yet, try again
void preload_team(bool is_opponents);  // call it as soon as the team is known
void preload_result_screen(bool won);  // at the end of a match: the result, and the menu's first pictures

}  // namespace game
