// Screens about the player's characters that come later. What the menu calls of them does nothing yet.
#pragma once
#include <vector>

struct TeamScreen_C {
  static void ShowTeamScreen() {}
};
struct RecoveryCharacterPopup_C {
  static void PrepareToShowRecoveryCharacterPopup(const std::vector<int>&, const std::vector<int>&) {}
};
