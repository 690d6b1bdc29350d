#include "game/start/force_restart.hpp"

SCENE_FIELDS(ForceRestart, &ForceRestart::OnClickForceRestart, &ForceRestart::OnClickBackToMainMenu)
SCENE_FIELDS(ForceUpdate, &ForceUpdate::OnClickUpdate)

void ForceRestart::ShowForceRestart(const std::string& source) { log("restart prompt: " + (sourceScreen = source)); }
bool ForceRestart::isRestartPopupVisible() { return IsPopupVisible(); }
void ForceRestart::OnClientConnected() {}
void ForceRestart::OnConnectFailed() { isClientConnecting = false; }
void ForceRestart::ShowOpponentNotFoundPopup() {}
Task<> ForceRestart::RestartGame(bool) { co_return; }
void ForceRestart::OnClickForceRestart() {}
void ForceRestart::OnClickBackToMainMenu() {}

void ForceUpdate::ShowForceUpdate(int expectedVersion) { expectedVer = expectedVersion; }
void ForceUpdate::OnClickUpdate() {}
