#include "game/match/game_timer_m.hpp"

void GameTimer_M::Init(Ref<GameTimer_C> view) { instance = this, gameTimer_C = view; }
void GameTimer_M::StartNewCountdown(float) {}
