// Screens of the player's progress that come later; what the menu calls of them does nothing yet.
#pragma once

struct LevelScreen_C {  // the league
  static void ShowKrtLevelScreen() {}
};
