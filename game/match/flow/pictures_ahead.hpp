// Loads the first pictures of a match during the search for an opponent, so that the match starts without delay.
#pragma once

namespace game {

bool read_stadium_ahead();             // also loads the player's own team; false: not ready yet, try again
void read_men_ahead(bool opponent_s);  // call it as soon as the team is known
void read_way_home_ahead(bool won);    // at the end of a match: the result, and the menu's first pictures

}  // namespace game
