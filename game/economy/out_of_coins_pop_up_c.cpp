#include "game/economy/out_of_coins_pop_up_c.hpp"

#include "game/economy/resource_checker_c.hpp"
#include "game/player/player_data_info.hpp"
#include "game/ui/dashboard_c.hpp"

SCENE_FIELDS(OutOfCoinsPopUp_C, text, timer, &OutOfCoinsPopUp_C::Close)

void OutOfCoinsPopUp_C::PrepareOutOfCoinsPopUp() {
  const auto missing = PlayerDataInfo::GetCurrentTeamElixir() - ResourceChecker_C::GetCoinCount();
  text->text = "Your team costs " + std::to_string(PlayerDataInfo::GetCurrentTeamElixir()) +
               " coins a match.<br>You need " + std::to_string(missing) + " more.";
  UpdateStateOfAdButton(!Dashboard_C::isDashboardTimerOn);
}
