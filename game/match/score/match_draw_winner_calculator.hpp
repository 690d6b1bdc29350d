// Names a winner when both sides end on the same score: more sixes, else more boundaries, else more wickets taken, else
// the side that batted first. Sides go by batting order.
#pragma once
#include "engine/engine.hpp"

namespace game {

class MatchDrawWinnerCalculator {
 public:
  enum WinType { NORMAL_WIN, BASED_ON_SIXES, BASED_ON_BOUNDARIES, BASED_ON_WICKETS };
  static constexpr const char* decided_by[]{"runs", "sixes", "boundaries", "wickets"};  // by WinType
  static std::array<int, 2>& teamsixes;
  static std::array<int, 2>& teamBounderies;  // sixes too
  static std::array<int, 2>& teamWickets;     // taken
  static WinType& currentWintype;
  static bool& isUserWonByDLSMethod;  // it was asked in this match

  static void ResetAllValues();
  static void UpdateTeamStatsOnEndOfDelivery(int result);  // before the score changes
  static void count(int result, int batting);              // of any ball
  static int GetWinnerOfTheMatch();
  static std::pair<int, WinType> decides();  // as it stands now

  // 0 or 1; 2: level
  static int GetWinnerBasedOnSix() { return more(teamsixes); }
  static int GetWinnerBasedOnBounderies() { return more(teamBounderies); }
  static int GetWinnerBasedOnWicketsTaken() { return more(teamWickets); }

  // ---- promised: the game itself calls none of these
  static std::string GetWinType() { return " WON BY DLS. "; }

 private:
  static int more(const std::array<int, 2>& counts) { return counts[0] == counts[1] ? 2 : counts[1] > counts[0]; }
};

}  // namespace game
