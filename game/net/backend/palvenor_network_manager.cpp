#include "game/net/backend/palvenor_network_manager.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/core/player_data_info.hpp"

void PalvenorNetworkManager::created() {
  PalvenorUtils::RefreshPlayerData();
  if (instance) return node().destroy_now();
  instance = this;
  PlayerDataInfo::InitPlayer();
  node().keep();
}
