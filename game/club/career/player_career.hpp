// PlayerStats2: the player's career. The master server stores it. The game adds each match at its end, and then takes
// over the server's answer.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "game/club/career/match_figures.hpp"
#include "records/account.hpp"

namespace game {

struct PlayerResponceStats {
  int totalMatchesPlayed = 0, highScore = 0, totalRuns = 0, totalWickets = 0;
  int winStreak = 0, currentWinStreak = 0;  // the best streak, and the current one
  // promised: totalDucks is never read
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
  int GetCurrentWinSteak() const { return currentWinStreak; }
  int GetTotalWins() const { return totalWins; }
  int GetTotalLoses() const { return totalLoses; }

  void add(const LocalPlayerStats& match);
  // Unreadable numbers count as 0.
  static PlayerResponceStats from_record(const records::ProtoRespPlayerStats& received);

  // ---- promised: the game itself calls none of these
  float GetWinsRatio() const { return winsRatio; }

 private:
  void update_ratios();
};

class PlayerStats2 {
 public:
  static void InitPlayerResponseStats(const records::ProtoRespPlayerStats& received);  // at the start
  static PlayerResponceStats& GetPlayerStats();
  // Call at the end of a match that counts. `normal`: "1", or "0" if the match brings no trophies.
  static void ReqUpdatePlayerStats(const LocalPlayerStats& match, const std::string& normal = "1");
  static Event<>& match_counted;    // a match was added
  static Event<>& match_confirmed;  // the server has confirmed a match
  // Stores the figures of a match that the player leaves. The next start counts them, unless the player returns to the
  // match.
  static void save_left_match(const LocalPlayerStats& match, const std::string& normal = "1");
  static void count_left_match();
  static void SaveStatsInPlayerPrefs();  // stores the three counters
  static void ModifyPlayerStatsInServer(const PlayerResponceStats& counters);
};

}  // namespace game
