#include "game/menu/parts/dashboard_parts.hpp"

#include "game/club/career/xp_manager.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

SCENE_FIELDS(DashboardStadium, stadiumImage, movingStadium, button, levelText, entryFeeText, lockedImage,
             &DashboardStadium::OnClick)
SCENE_FIELDS(DashboardButtons_C, notificationParent, notificationShine, notificationCounterText, icon)

void DashboardStadium::SetDataToStadiums(int id, const std::string& picture) {
  stadiumImage->picture = movingStadium->picture = picture;
  stadiumID = id;
  levelText->text = "LEVEL " + std::to_string(id + 1);
  const int fee = XpManager::GetEntryCoinsForCurrentPlayingXPLevel(id);
  entryFeeText->text = fee > 999999 ? PalvenorUtils::GetIntInMillionOrBillionWithDecimalFormat(fee)
                                    : PalvenorUtils::GetIntInThousandFormat(fee);
  const bool is_unlocked = XpManager::GetCurrentXpLevel() >= id;
  button->usable = is_unlocked;
  lockedImage->activate(!is_unlocked);
}
void DashboardStadium::animate_scale(float to) {
  tweenAnim.kill();
  tweenAnim = scale_to(&node(), {to, to, 1}, 0.5);
}
void DashboardStadium::OnClick() { NavigationManager::instance->GoToExpandedStadiumView(); }

void DashboardButtons_C::SHowNotification(int count) {
  notificationParent->activate(true);
  notificationShine->activate(true);
  notificationCounterText->text = count ? std::to_string(count) : "";
  tween.kill();
  tween = shake_move(icon, {0.7f, 0.7f, 0}, 1, 10, 90, true).loops(endless, Loop::ping_pong);
}
void DashboardButtons_C::DisableNotification() {
  notificationParent->activate(false);
  notificationCounterText->text = "0";
  notificationShine->activate(false);
  tween.kill();
}

}  // namespace game
