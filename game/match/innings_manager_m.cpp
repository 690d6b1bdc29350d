#include "game/match/innings_manager_m.hpp"
#include "game/match/devarur_adu_starter.hpp"

void InningsManager_M::SetGameState(GameState state) {
  currentGameState = state;
  OnInningsStateChange(state);
}
void InningsManager_M::Init(Ref<DevarurAduStarter> match) { instance = this, devarurAduStarter = match; }
void InningsManager_M::StartGame() {}
void InningsManager_M::LoadGameLogicData() {}
void InningsManager_M::InitializeGameLogicController() {}
void InningsManager_M::InitializeController() {}
void InningsManager_M::CheckMaxOverInTheGame() {}
void InningsManager_M::InitializeLobbyFeatures() {}
void InningsManager_M::SetLobbyGameOptions() {}
void InningsManager_M::StartNewInnings() {}
void InningsManager_M::StartOfNewInningsForServer() {}
void InningsManager_M::PrepareForNewOver() {}
void InningsManager_M::StartNewOver() {}
void InningsManager_M::PrepareForSecondInnings() {}
void InningsManager_M::SendReadyDeliveryToGameServer() {}
void InningsManager_M::BothClientReadyForNextDelivery() {}
void InningsManager_M::DeliverySelected(const std::string&) { BowlNextDelivery(); }
void InningsManager_M::BowlNextDelivery() { acceptNewDelivery = false; }
void InningsManager_M::PlayDeliveryAnimation(float, float, float) {}
void InningsManager_M::ActivateDeactivateBallBatCollider(bool) {}
void InningsManager_M::SendDeliveryOutComes() {}
void InningsManager_M::EndOfDelivery() {}
void InningsManager_M::OnServerBothReadyDeliveryReceived() {}
void InningsManager_M::OnServerBothReadyDeliveryReceivedForOnlineMatch() { time_scale(1); }
void InningsManager_M::ShowGameOverScreen(int) {}
bool InningsManager_M::GetIsPlayerWontheMatch(int) const { return false; }
bool InningsManager_M::GetWinnerInTutorial(int) { return false; }
void InningsManager_M::EventOnMatchComplete(int) {}
void InningsManager_M::PrepareForNewOverFromServer() {}
void InningsManager_M::begin_innings() {}
void InningsManager_M::CheckOverStatus() {}
void InningsManager_M::OnLobbyPopupClosed() {}
float InningsManager_M::Get_WaitTime_ForBothReadyDelivery() { return 10; }
void InningsManager_M::HardResetBothReadyForDelivery() {}
std::string InningsManager_M::ready_text() const { return {}; }
