// Names a winner if both sides have the same score: more sixes, then more boundaries, then more wickets taken, then the
// side that batted first. Sides are numbered by batting order.
#pragma once
#include "engine/engine.hpp"
#include "records/game_server.hpp"

namespace game {

class MatchDrawWinnerCalculator {
 public:
  enum WinType { NORMAL_WIN, BASED_ON_SIXES, BASED_ON_BOUNDARIES, BASED_ON_WICKETS };
  static constexpr const char* decided_by[]{"runs", "sixes", "boundaries", "wickets"};  // indexed by WinType
  static std::array<int, 2>& teamsixes;
  static std::array<int, 2>& teamBounderies;  // including sixes
  static std::array<int, 2>& teamWickets;     // wickets taken
  static WinType& currentWintype;
  static bool& isUserWonByDLSMethod;  // GetWinnerOfTheMatch was called in this match; promised: never read

  static void ResetAllValues();
  static void UpdateTeamStatsOnEndOfDelivery(int result);  // call it before the score changes
  // Takes over the server's list of balls: this phone may have missed a ball, or played one whose outcome got lost.
  static void restore_counts(const records::ResponseBothReadyDelivery& server);
  static int GetWinnerOfTheMatch();
  static std::pair<int, WinType> tie_break();  // by the current counts

  // ---- promised: the game itself calls none of these
  // 0 or 1; 2: equal.
  static int GetWinnerBasedOnSix() { return side_with_more(teamsixes); }
  static int GetWinnerBasedOnBounderies() { return side_with_more(teamBounderies); }
  static int GetWinnerBasedOnWicketsTaken() { return side_with_more(teamWickets); }
  static std::string GetWinType() { return " WON BY DLS. "; }

 private:
  static void count_result(int result, int batting);
  static int side_with_more(const std::array<int, 2>& counts) {
    return counts[0] == counts[1] ? 2 : counts[1] > counts[0];
  }
};

}  // namespace game
