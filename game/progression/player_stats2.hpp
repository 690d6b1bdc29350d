// The player's career. Until the master server keeps the whole record, only the counters kept on the device are known.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "game/progression/player_stats.hpp"
#include "records/account.hpp"

struct PlayerResponceStats {
  int totalWins = 0, totalLoses = 0, totalMatchesPlayed = 0;
  JSON_FIELDS(totalWins, totalLoses, totalMatchesPlayed)
  int GetTotalMatchesPlayed() const { return totalMatchesPlayed; }
  int GetTotalWins() const { return totalWins; }
  int GetTotalLoses() const { return totalLoses; }
};

class PlayerStats2 {
 public:
  static inline records::ProtoRespPlayerStats& from_server = initially();  // the whole career
  static void InitPlayerResponseStats(const records::ProtoRespPlayerStats& sent) { from_server = sent; }
  static PlayerResponceStats& GetPlayerStats();                     // read from the secure store at the first question
  static void ReqUpdatePlayerStats(const LocalPlayerStats& match);  // a counted match is over
  static void SaveStatsInPlayerPrefs();

 private:
  static Task<> RequestUpdatePlayerStats(LocalPlayerStats match);
};
