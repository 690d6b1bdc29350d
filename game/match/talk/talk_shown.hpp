// Other screens make room for themselves: hides or shows all that is seen of the players' talk. It goes on.
#pragma once

namespace game {

void show_talk(bool shown);

}  // namespace game
