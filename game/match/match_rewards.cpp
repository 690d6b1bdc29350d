// What a finished match changes: trophies, coins, statistics.
#include "game/core/data_manager.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/core/player_data_info.hpp"
#include "game/economy/resource_checker_c.hpp"
#include "game/match/game_level_data.hpp"
#include "game/match/game_over_c.hpp"

namespace {

int number(const std::string& text) {
  int value = 0;
  return read_value(text, value) ? value : 0;
}

void pay_coins() {
  const int arena = PlayerDataInfo::GetUserArenalevel();
  const int coins = DataManager::Instance->arenas().GetVictoryCoins(arena);
  PlayerDataInfo::currentPlayedArenaIndex = arena;
  PlayerDataInfo::SetCoinsWonInLastmatch(coins);
  ResourceChecker_C::ClaimResource(ResourceType::COIN, coins);
}

void move_trophies(bool won) {
  const TrophiesData& table = DataManager::Instance->trophiesData.value();
  const int mine = number(PlayerDataInfo::GetUserTrophies()), theirs = number(PlayerDataInfo::GetOpponentTrophy());
  const bool beginner_lost = !won && PlayerDataInfo::GetUserArenalevel() == 0;
  const int change = beginner_lost ? 0 : table.GetTrophies(mine, theirs, won);
  PlayerDataInfo::TrophiesWonInLastMatch = std::to_string(change);
  PlayerDataInfo::SetUserTrophies(std::to_string(std::max(0, mine + change)));
  PlayerDataInfo::SetOpponentTrophy(std::to_string(theirs + table.GetTrophies(theirs, mine, !won)));
}

}  // namespace

void GameOver_C::UpdateTrophiesAndCoins(bool won) {
  if (GameLevelData::instance->IsPlayingWithFriend() || PalvenorConfig::IS_USERPLAY_SECONDTUTORIAL) return;
  if (won) {
    const int wins = PlayerDataInfo::GetUserDailyWinCount();
    PlayerDataInfo::SetUserDailyWinCount(wins + 1);
    if (wins < DataManager::Instance->arenas().GetMaxWinsPerDay()) pay_coins();
  }
  move_trophies(won);
}

Task<> GameOver_C::MatchStatus(int status) {
  requestUpdatePlayerStats(status);
  co_return;
}
