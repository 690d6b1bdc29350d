#include "game/economy/resource_checker_c.hpp"

#include "game/player/player_data_info.hpp"

void ResourceChecker_C::ClaimResource(ResourceType kind, int count) {
  const bool coins = kind == ResourceType::COIN;
  std::int64_t stock = 0;
  read_value(coins ? PlayerDataInfo::GetUserCoins() : PlayerDataInfo::GetUserGems(), stock);
  const std::string now = std::to_string(stock + count);
  if (coins) PlayerDataInfo::SetUserCoins(now);
  else PlayerDataInfo::SetUserGems(now);
}

void ResourceChecker_C::SetResponseSuperOverRewardClaim(const std::string& coins) {
  if (!coins.empty() && coins != PlayerDataInfo::GetUserCoins()) PlayerDataInfo::SetUserCoins(coins);
}
