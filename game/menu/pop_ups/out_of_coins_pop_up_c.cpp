/*
 * Fills the pop-up for a line-up that costs more coins than the player has, and passes a tap on
 * the advert button on to the dashboard. PrepareOutOfCoinsPopUp() refreshes the button, the prices
 * and the number of adverts from stored player data, so call it whenever that data may have
 * changed. WatchAd() leaves the advert and the coins to the dashboard and closes the pop-up at
 * once.
 */
#include "game/menu/pop_ups/out_of_coins_pop_up_c.hpp"

#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/core/game_constants.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/main_menu_c.hpp"

namespace game {

Ref<OutOfCoinsPopUp_C>& OutOfCoinsPopUp_C::instance = initially();

SCENE_FIELDS(OutOfCoinsPopUp_C, watchAdButton, ElixirText, messageText, noOfAdsAvailableText, timerText, timerStateObj,
             &OutOfCoinsPopUp_C::WatchAd, &OutOfCoinsPopUp_C::Close)

static int watched_adverts() { return PlayerDataInfo::GetDashboardAdWatchedCount(); }

void OutOfCoinsPopUp_C::PrepareOutOfCoinsPopUp() {
  SetWatchAdButtonState();
  SetElixirData();
  SetAdAvailability();
}
void OutOfCoinsPopUp_C::SetWatchAdButtonState() {
  // Three conditions must hold together: too few coins for the team, adverts left under the limit,
  // and no dashboard countdown running. Coins equal to the price already count as enough.
  UpdateStateOfAdButton(ResourceChecker_C::GetCoinCount() < PlayerDataInfo::GetCurrentTeamElixir() &&
                        watched_adverts() < PalvenorConfig::MaxDashboardAdCount && !Dashboard_C::isDashboardTimerOn);
}
void OutOfCoinsPopUp_C::UpdateStateOfAdButton(bool available) {
  // Button and countdown are opposites, so the countdown node appears whichever of the conditions
  // fails.
  watchAdButton->usable = available;
  timerStateObj->activate(!available);
}
void OutOfCoinsPopUp_C::SetElixirData() {
  const std::string price = std::to_string(PlayerDataInfo::GetCurrentTeamElixir());
  const int budget = XpManager::GetElixerBudgetRequiedForXpLevel(XpManager::GetCurrentXpLevelIndex());
  ElixirText->text = "Total Team Budget " + price + "/" + std::to_string(budget);
  messageText->text = "Need <color=yellow>" + price + "</color> Coins\n To Meet Team Budget";
}
void OutOfCoinsPopUp_C::SetAdAvailability() {
  const int ads_left = PalvenorConfig::MaxDashboardAdCount - watched_adverts();
  // With 1 left the text is singular, with 2 it is plural; 0 also takes the singular form.
  noOfAdsAvailableText->text = " " + std::to_string(ads_left) + (ads_left < 2 ? " Ad Available" : " Ads Available");
}

void OutOfCoinsPopUp_C::WatchAd() {
  AllAnalyticsManager::ValueDoubleTeamBudgetTriggerEvent();
  Dashboard_C::instance->ShowAdToAddCoinsFromPopup();
  Close();
}
void OutOfCoinsPopUp_C::Close() { close_pop_up("OutOfCoinsPopUp"); }

}  // namespace game
