#include "game/match/devarur_adu_starter.hpp"

void DevarurAduStarter::created() { instance = this; }
void DevarurAduStarter::SwitchRole() {
  ++inningsNumber;
  currentGameMode = IsPlayerBatting() ? BOWLING : BATTING;
}
void DevarurAduStarter::UpdateCurrentinningsAndGameModeFromServer(int targetScore, bool isPlayerMaster) {
  const bool first = targetScore == -1;
  currentGameMode = first == isPlayerMaster ? BATTING : BOWLING;
  inningsNumber = first ? 0 : 1;
}
void DevarurAduStarter::SaveSendCounterValue(int) {}
void DevarurAduStarter::SaveRecieveCounterValue(int) {}
void DevarurAduStarter::ReloadScene() {}
void DevarurAduStarter::ReloadSceneForRematch() { ReloadScene(); }
void DevarurAduStarter::ShowSessionExpiredPopup() {}
bool DevarurAduStarter::IsLobbyPopUpActive() const { return false; }
void DevarurAduStarter::SetStateOfLobbyPopUp(bool) {}
void DevarurAduStarter::DisableLobbyPopUp() {}
void DevarurAduStarter::KillTweenAndCoroutines() {}
bool CoinToss::IsPlayerBatting() { return true; }
