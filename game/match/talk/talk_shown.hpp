// Other screens make room for themselves: hides or shows all that is seen of the players' talk. It goes on.
#pragma once

void show_talk(bool shown);
