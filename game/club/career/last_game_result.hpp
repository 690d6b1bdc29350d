// What the game server says of the current match's end.
#pragma once

namespace game {

struct LastGameResult {
  int winId = -1;  // the side that won: 0 batted first; -1: not known yet
  bool IsWinByDlsMethode = false;
};

}  // namespace game
