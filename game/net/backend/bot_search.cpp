#include "game/net/backend/bot_search.hpp"

#include "game/core/palvenor_config.hpp"
#include "game/match/rules/game_level_data.hpp"
#include "game/net/gameserver/palvenor_virtual_server.hpp"

void BotSearch::begin() {
  after(seconds,
        {PalvenorVirtualServer::instance, &PalvenorVirtualServer::OnMatchMakingConfomationDoneDoneOfflineMatch},
        replace);
}

void BotSearch::match_begins() {
  GameLevelData& level = *GameLevelData::instance;
  if (level.CanPlayWithVirtualServer()) return;
  level.SetCurrentPLayingXpLevel(3);
  PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER = level.CanPlayWithVirtualServer();
}
