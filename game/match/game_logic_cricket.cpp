#include "game/match/game_logic_cricket.hpp"
#include <ctime>
#include "game/core/palvenor_config.hpp"

using P = PalvenorConfig;

// ---- counting

void GameLogicCricket::BowlNextDelivery() { ++currentTeamBallsFaced[side()]; }
int GameLogicCricket::GetTotalBallsCompletedInCurrentInnings(int innings) {
  return currentTeamBallsFaced[innings] + currentOversCompleted[innings] * P::BALLS_PER_OVER;
}
int GameLogicCricket::GetTotalBallsCompletedInCurrentInnings() { return GetTotalBallsCompletedInCurrentInnings(side()) - 1; }
int GameLogicCricket::GetTotalBallsLeftInCurrentInnings() {
  return P::BALLS_PER_OVER * P::MAX_OVERS - GetTotalBallsCompletedInCurrentInnings(side());
}
float GameLogicCricket::GetTotalOversLeftInCurrentInning() { return GetTotalBallsLeftInCurrentInnings() / P::BALLS_PER_OVER; }
float GameLogicCricket::GetTotalBallsLeftInCurrentOver() {
  return pCurrentTeamBallsFaced() == 0 ? 0 : P::BALLS_PER_OVER - pCurrentTeamBallsFaced();
}
bool GameLogicCricket::IsFirstBallOfNewInnings() { return pCurrentTeamBallsFaced() == 0 && pCurrentOversCompleted() == 0; }
int GameLogicCricket::GetCurrentInnings() { return currentInnings != 0 || GetTotalBallsLeftInCurrentInnings() == 1; }
bool GameLogicCricket::IsTeamLostAllWicketsOrTotalBallsCompleted() {
  return pCurrentTeamWickets() >= P::MAX_WICKETS - 1 || GetTotalBallsCompletedInCurrentInnings(side()) == P::BALLS_PER_OVER * P::MAX_OVERS;
}

std::string GameLogicCricket::GetCurrentBallKey() { return "0:" + std::to_string(GetTotalBallsCompletedInCurrentInnings()); }
void GameLogicCricket::UpdateCurrentGameCycleKey() {}
void GameLogicCricket::InitializeAllGameStats() {}
void GameLogicCricket::SetCurrentInnings() {}
void GameLogicCricket::UpdateEventsOnEndOfDelivery(int) {}
void GameLogicCricket::ResetAllValues() {}
int GameLogicCricket::GetWinnerOfTheMatch() { return 0; }
void GameLogicCricket::ServerValuesUpdateEventsOnEndOfDelivery() {}
