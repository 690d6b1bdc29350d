#include "game/progression/player_stats2.hpp"

#include "engine/script/calls.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/core/utility_manager.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/net/backend/palvenor_api_wrapper.hpp"
#include "game/player/player_data_info.hpp"
#include "game/progression/xp_manager.hpp"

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
  RequestUpdatePlayerStats(match);
}

// It alone carries the match's trophies to the account. By then the result screen has counted them.
Task<> PlayerStats2::RequestUpdatePlayerStats(LocalPlayerStats match) {
  co_await delay(4s);
  const auto text = [](int value) { return std::to_string(value); };
  const records::ReqUpdatePlayerStatsProto update{text(PlayerDataInfo::rID),
                                                  text(match.winLoss),
                                                  text(match.runsScored),
                                                  text(match.ballsFaced),
                                                  text(match.nof6s),
                                                  text(match.nof4s),
                                                  text(match.duck),
                                                  text(match.runsGiven),
                                                  text(match.wicketsTaken),
                                                  text(match.ballsBowled),
                                                  text(match.maiden),
                                                  text(match.hattrick),
                                                  text(XpManager::GetCurrentXpLevelIndex()),
                                                  text(match.isPlayingTutorial),
                                                  PlayerDataInfo::TrophiesWonInLastMatch,
                                                  GameOver_C::IsNormalMatch()};
  PalvenorApiWrapper::API.PlayerInformation.RequestUpdatePlayerStats(records::write_proto(update))
      .OnReceiveByteResponse({});
}

void PlayerStats2::SaveStatsInPlayerPrefs() {
  if (PalvenorUtils::utilityManager)
    PalvenorUtils::utilityManager->SetSecurePlayerPrefsString(key(), write_json(GetPlayerStats()));
}

static int GetTotalMatchesPlayed() { return PlayerStats2::GetPlayerStats().totalMatchesPlayed; }
SCRIPT_CALLS(PlayerStats2, &GetTotalMatchesPlayed)
