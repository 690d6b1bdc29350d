#include "game/net/gameserver/re_connect_manager.hpp"

void ReConnectManager::SetReconnectEnable(bool enabled, const std::string& source) {
  log("ReConnectManager, SetReconnectEnable " + std::string(true_false(enabled)) + " " + source);
}
void ReConnectManager::ResetMatch() {
  isPlayerinGameOverPage = ReconnectHappening = ReconnectHappened = gameOverByDisconnected = playerWonByDisconnected =
      false;
}
