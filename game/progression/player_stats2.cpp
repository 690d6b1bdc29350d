#include "game/progression/player_stats2.hpp"

#include "engine/script/calls.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/core/utility_manager.hpp"
#include "game/net/backend/palvenor_api_wrapper.hpp"
#include "game/player/player_data_info.hpp"

static std::optional<PlayerResponceStats>& career = initially();
static std::string key() { return PlayerDataInfo::account_key("playerStats"); }

PlayerResponceStats& PlayerStats2::GetPlayerStats() {
  if (!career) {
    career.emplace();
    if (PalvenorUtils::utilityManager)
      if (auto kept = PalvenorUtils::utilityManager->GetSecurePlayerPrefsString(key()); !kept.empty()) {
        try {
          read_json(kept, *career);
        } catch (const BadJson& error) { PalvenorUtils::Log("PlayerStats2, " + std::string(error.what())); }
      }
  }
  return *career;
}

void PlayerStats2::ReqUpdatePlayerStats(const LocalPlayerStats& match) {
  auto& stats = GetPlayerStats();
  ++stats.totalMatchesPlayed;
  ++(match.winLoss == 1 ? stats.totalWins : stats.totalLoses);
  SaveStatsInPlayerPrefs();
  PalvenorApiWrapper::API.Stats.RequestUpdateStats(match).OnReceiveStringResponse({});
}

void PlayerStats2::SaveStatsInPlayerPrefs() {
  if (PalvenorUtils::utilityManager)
    PalvenorUtils::utilityManager->SetSecurePlayerPrefsString(key(), write_json(GetPlayerStats()));
}

static int GetTotalMatchesPlayed() { return PlayerStats2::GetPlayerStats().totalMatchesPlayed; }
SCRIPT_CALLS(PlayerStats2, &GetTotalMatchesPlayed)
