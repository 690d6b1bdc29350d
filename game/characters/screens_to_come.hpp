// Screens about the player's characters that come later. What the menu calls of them does nothing yet.
#pragma once

struct TeamScreen_C {
  static void ShowTeamScreen() {}
};
