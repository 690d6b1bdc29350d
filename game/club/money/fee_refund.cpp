#include "game/club/money/fee_refund.hpp"

#include "engine/tween/tween.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/rect.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/generic_ad_manager.hpp"

namespace game {

Ref<RevertElixir_C>& RevertElixir_C::instance = initially();

SCENE_FIELDS(RevertElixir_C, recoverButtonRect, &RevertElixir_C::OnClickWatchAd, &RevertElixir_C::AnalyticsCloseEvent)

void RevertElixir_C::enabled() {
  kill_tweens(recoverButtonRect);
  recoverButtonRect->local.scale = {1, 1, 1};
  scale_to(recoverButtonRect, 1.1f, 1.5).ease(Ease::linear).loops(endless, Loop::ping_pong).real_time();
  AllAnalyticsManager::ValueDefeatBudgetRecoveryTriggerEvent();
}
void RevertElixir_C::OnClickWatchAd() {
  AllAnalyticsManager::ValueDefeatBudgetRecoveryImpressionEvent();
  PlayerDataInfo::SetWatchedElixirAdStatus(true);
  GenericAdManager::ShowGameOverElixerBudgetRewardAd();
}
void RevertElixir_C::AnalyticsCloseEvent() {
  AllAnalyticsManager::ValueDefeatBudgetRecoveryCloseEvent();
  DestroyPopup();
}
float RevertElixir_C::covered_height() {
  if (!instance || !instance->node().active()) return 0;
  const auto panel = rect_of(&instance->node());
  return notch_height() + panel->size().y / 2 - panel->at().y;
}
void RevertElixir_C::DestroyPopup() { close_pop_up("RevertElixirPopUp"); }

}  // namespace game
