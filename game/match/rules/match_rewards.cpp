// What a finished match changes: trophies, coins, statistics.
#include "game/core/extensions.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/economy/resource_checker_c.hpp"
#include "game/match/rules/game_level_data.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/player/player_data_info.hpp"
#include "game/start/data_manager.hpp"

namespace {

void set_trophies(int player, int change) {
  PlayerDataInfo::TrophiesWonInLastMatch = std::to_string(change);
  PlayerDataInfo::SetUserTrophies(std::to_string(std::max(0, player + change)));
}

int player_trophies() { return StringExtensions::ToInt(PlayerDataInfo::GetUserTrophies()); }
int opponent_trophies() { return StringExtensions::ToInt(PlayerDataInfo::GetOpponentTrophy()); }

}  // namespace

void GameOver_C::UpdateTrophiesAndCoins(bool won) {
  if (IsNormalMatch() == "0") return;
  if (won) {
    const int wins = PlayerDataInfo::GetUserDailyWinCount();
    PlayerDataInfo::SetUserDailyWinCount(wins + 1);
    if (wins < DataManager::Instance->arenas().GetMaxWinsPerDay()) UpdateVictoryCoins();
  }
  UpdateTrophiesCount(won);
}

void GameOver_C::UpdateVictoryCoins() {
  const int arena = PlayerDataInfo::GetUserArenalevel();
  const int coins = DataManager::Instance->arenas().GetVictoryCoins(arena);
  PlayerDataInfo::currentPlayedArenaIndex = arena;
  PlayerDataInfo::SetCoinsWonInLastmatch(coins);
  ResourceChecker_C::ClaimResource(ResourceType::COIN, coins);
}

void GameOver_C::UpdateTrophiesCount(bool won) {
  if (won || PlayerDataInfo::GetUserArenalevel() != 0) OnPlayerWonTheMatch();
  else OnPlayerLostTutorialMatch();
}

void GameOver_C::OnPlayerWonTheMatch() {
  const int player = player_trophies(), opponent = opponent_trophies();
  set_trophies(player, DataManager::Instance->trophiesData->GetTrophies(player, opponent, hasWonMatch));
  UpdateOpponentTrophies(player, opponent, !hasWonMatch);
}
void GameOver_C::OnPlayerLostTutorialMatch() {
  const int player = player_trophies();
  set_trophies(player, 0);
  UpdateOpponentTrophies(player, opponent_trophies(), !hasWonMatch);
}
void GameOver_C::UpdateOpponentTrophies(int player, int opponent, bool opponentWon) {
  const int change = DataManager::Instance->trophiesData->GetTrophies(opponent, player, opponentWon);
  PlayerDataInfo::SetOpponentTrophy(std::to_string(opponent + change));
}

std::string GameOver_C::IsNormalMatch() {
  return GameLevelData::instance->IsPlayingWithFriend() || PalvenorConfig::IS_USERPLAY_SECONDTUTORIAL ? "0" : "1";
}

Task<> GameOver_C::MatchStatus(int status) {
  requestUpdatePlayerStats(status);
  co_return;
}
