// Screens of the player's progress that come later; what the menu calls of them does nothing yet.
#pragma once

struct LevelScreen_C {  // the league
  static void ShowKrtLevelScreen() {}
};
struct ExpandedStadium_C {
  static void PrepareExpandedStadium() {}
  static void UpdateScrollViewPos() {}
};
struct MiniLeaderboard {
  static void CheckRankStatus() {}
};
struct Leaderboard_M {
  static void EventLeaderboardClose() {}
};
struct PopupXp {
  static void ShowXpPopup() {}
};
