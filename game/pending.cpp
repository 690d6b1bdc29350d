// Bodies that are still being written: real ones take precedence.
#include "game/match/game_over_c.hpp"
#include "game/match/super_over_manager_c.hpp"
#define PENDING __attribute__((weak))
PENDING void SuperOverManager_C::ClickRewardButton() {}
PENDING Task<> GameOver_C::GoToMainMenuAsync(int) { co_return; }
PENDING void GameOver_C::OnContinue() {}
