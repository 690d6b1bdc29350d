#include "game/match/teams.hpp"

void Teams::ResetPlayersOnInningsChange() {}
void Teams::PrepareForNewInnings() {}
void Teams::StartOfNewOver() {}
void Teams::EndtOfDelivery(int, int) {}
void Teams::UpdateCurrentOverForTeam() {}
void Teams::SetBatsmanIndex(int character) { batsmanIndex = character; }
void Teams::SetBowlerIndex(int character) { previousOverBowlerIndex = std::exchange(bowlerIndex, character); }
void Teams::UpdateBattingBowlerAndNonstrikerIndexFromServer(int, int, int) {}
int Teams::GetCurrentBatsmanId(int) const { return 0; }
int Teams::GetReleasePoint() const { return 1; }
int Teams::IsBowlerSpinner(int) const { return 0; }
void Teams::HandleCharacterApperance(Ref<Node>, int) {}
void Teams::UpdateCharacterShoes() {}
