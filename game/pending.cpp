// Bodies that are still being written: real ones take precedence.
#include "game/batting/bot_batting_logic.hpp"
#include "game/batting/characters_batting_logic3.hpp"
#include "game/match/super_over_manager_c.hpp"
#include "game/presentation/victory_defeat_anim_c.hpp"
#include "game/match/batsman_selection_c.hpp"
#include "game/match/player_selection_c.hpp"
#include "game/bowling/bowler_selection_c.hpp"
#include "game/characters/player_selection_card_c.hpp"
#define PENDING __attribute__((weak))
PENDING void BotBattingLogic::ResetBotBattingVariables() {}
PENDING void CharactersBattingLogic3::ResetAlldata() {}
PENDING void SuperOverManager_C::ClickRewardButton() {}
PENDING void VictoryDefeatAnim_C::created() {}
PENDING void PlayerSelectionCard_C::enabled() {}
PENDING void PlayerSelectionCard_C::disabled() {}
PENDING void BowlerSelection_C::enabled() {}
PENDING void BowlerSelection_C::disabled() {}
PENDING void BowlerSelection_C::time_is_up() {}
PENDING void BatsmanSelection_C::enabled() {}
PENDING void BatsmanSelection_C::disabled() {}
PENDING void BatsmanSelection_C::time_is_up() {}
PENDING void PlayerSelection_C::time_is_up() {}
PENDING void BowlerSelection_C::OnNextBowlerSelected(int) {}
PENDING void BatsmanSelection_C::OnNextBatsmanSelected(int) {}
