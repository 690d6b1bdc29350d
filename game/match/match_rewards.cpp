// What a finished match changes in the player's possessions and records.
#include "game/match/game_over_c.hpp"

void GameOver_C::UpdateTrophiesAndCoins(bool) {}
Task<> GameOver_C::MatchStatus(int) { co_return; }
