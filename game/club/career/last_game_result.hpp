// The game server's result of the current match.
#pragma once

namespace game {

struct LastGameResult {
  int winId = -1;  // side that won; 0 batted first; -1: not known yet
  bool IsWinByDlsMethode = false;
};

}  // namespace game
