#include "game/menu/parts/click_blocker_c.hpp"

#include "engine/script/calls.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

Ref<ClickBlocker_C>& ClickBlocker_C::instance = initially();

SCENE_FIELDS(ClickBlocker_C, objHolder, playButton, LoadingImage, LoadingSprite, &ClickBlocker_C::PlayGame,
             &ClickBlocker_C::go_to_settings)
SCRIPT_CALLS(ClickBlocker_C, &ClickBlocker_C::OpenClickBlocker, &ClickBlocker_C::CloseClickBlocker,
             &ClickBlocker_C::ShowClickBlockerForSpecificTime)

void ClickBlocker_C::OpenClickBlocker() {
  show_view("MainMenu", "ClickBlocker");
  objHolder->activate(true);
  auto spinner = Ref<Node>(&LoadingImage->node());
  spinner->parent()->activate(true);
  const auto rect = rect_of(spinner->parent());
  rect->at(rect->initial_position());
  const auto spinner_group = spinner->parent()->get<Group>();  // fades in late, so that a fast answer causes no flash
  spinner_group->alpha = 0;
  fade_to(spinner_group, 1, 0.2).delay(0.3).real_time();
  spin_.kill();
  spin_ = spin(spinner, {0, 0, -360}, 3).ease(Ease::linear).loops(endless, Loop::accumulate).real_time();
  LoadingImage->picture = LoadingSprite;
  if (!std::exchange(isPanelActivated, true))
    AllAnalyticsManager::ClickBlockerShow(PlayerDataInfo::GetUserArenalevel());
}

void ClickBlocker_C::CloseClickBlocker() {
  cancel({this, &ClickBlocker_C::CloseClickBlocker});
  spin_.kill();
  objHolder->activate(false);
  hide_view("MainMenu", "ClickBlocker", true);
  // The dashboard's PLAY button was hidden while the blocker showed its own.
  if (auto dashboard = Dashboard_C::instance; dashboard && dashboard->playButtonRect)
    dashboard->playButtonRect->node().activate(true);
}

void ClickBlocker_C::ShowClickBlockerForSpecificTime(float seconds) {
  OpenClickBlocker();
  SetDashboardPlayButtonState(false);
  after(seconds, {this, &ClickBlocker_C::CloseClickBlocker}, replace);
}

void ClickBlocker_C::SetDashboardPlayButtonState(bool shown) {
  playButton->activate(shown);
  LoadingImage->node().parent()->activate(!shown);
}

void ClickBlocker_C::place_spinner(Vector2 position) {
  LoadingImage->node().parent()->position({position.x, position.y, 0});
}

void ClickBlocker_C::PlayGame() {
  AllAnalyticsManager::ClickBlockerClickOnPlay(PlayerDataInfo::GetUserArenalevel());
  Dashboard_C::instance->StartGameFromClickBlockerPlayButton();
  CloseClickBlocker();
}
void ClickBlocker_C::go_to_settings() {
  CloseClickBlocker();
  NavigationManager::instance->GoToSettings();
}

}  // namespace game
