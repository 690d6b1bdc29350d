// PlayerStats2: the player's career. The master server keeps it; here it grows by itself at the end of each match and
// takes over the server's answer. What the server hasn't answered yet stays on the device and is sent again at the next
// start.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "game/club/career/match_figures.hpp"
#include "records/account.hpp"

namespace game {

struct PlayerResponceStats {
  int totalMatchesPlayed = 0, highScore = 0, totalRuns = 0, totalWickets = 0;
  int winStreak = 0, currentWinStreak = 0;  // the best one, and the one that runs
  int totalDucks = 0, total4s = 0, total6s = 0, total30s = 0, total50s = 0, total100s = 0;
  float totalAverage = 0, totalStrikeRate = 0;
  int totalMaidens = 0, totalHattricks = 0;
  float totalEconomyRate = 0;
  int totalWins = 0, totalLoses = 0, totalBallsFaced = 0, totalRunsGiven = 0, totalBallsBowled = 0;
  float winsRatio = 0;

  int GetTotalMatchesPlayed() const { return totalMatchesPlayed; }
  int GetHighScore() const { return highScore; }
  int GetTotalRuns() const { return totalRuns; }
  int GetTotalWickets() const { return totalWickets; }
  int GetWinStreak() const { return winStreak; }
  int GetTotalWins() const { return totalWins; }
  int GetTotalLoses() const { return totalLoses; }

  void add(const LocalPlayerStats& match);
  static PlayerResponceStats of(const records::ProtoRespPlayerStats& sent);  // what is no number counts as 0

  // ---- promised: the game itself calls none of these
  int GetCurrentWinSteak() const { return currentWinStreak; }
  float GetWinsRatio() const { return winsRatio; }

 private:
  void work_out_ratios();
};

class PlayerStats2 {
 public:
  static void InitPlayerResponseStats(const records::ProtoRespPlayerStats& sent);  // at the start
  static PlayerResponceStats& GetPlayerStats();
  // A counted match is over. `normal`: "1", or "0" if it brings no trophies.
  static void ReqUpdatePlayerStats(const LocalPlayerStats& match, const std::string& normal = "1");
  static Event<>& counted;   // a match
  static Event<>& reported;  // the server has it
  // He leaves in the middle of one. Only if he doesn't come back to it, the next start counts it.
  static void put_aside(const LocalPlayerStats& match, const std::string& normal = "1");
  static void count_what_was_put_aside();
  static void SaveStatsInPlayerPrefs();  // the three counters
  static void TrophiesAreKnown();        // the server has the player's sum: what is sent again brings none
  static void ModifyPlayerStatsInServer(const PlayerResponceStats& counters);

 private:
  static Task<> RequestUpdatePlayerStats(LocalPlayerStats match, std::string normal);
};

}  // namespace game
