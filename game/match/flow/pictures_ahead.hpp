// What a match shows first is read while an opponent is looked for, so that nobody waits for it later.
#pragma once

namespace game {

bool read_stadium_ahead();             // and the player's own men; false: not yet, the scene's files come first
void read_men_ahead(bool opponent_s);  // as soon as it is known who they are
void read_way_home_ahead(bool won);    // when it is over: its result, and what the menu shows first

}  // namespace game
