#include "game/menu/parts/navigation_buttons_c.hpp"

#include "engine/runtime/object_pool.hpp"
#include "engine/script/calls.hpp"
#include "engine/ui/views.hpp"
#include "game/club/career/game_level_data.hpp"
#include "game/core/game_constants.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

SCENE_FIELDS(NavigationButtons_C, navigationButtons, selectIndicator, buttonBg, buttonIcons, buttonLocks,
             selectedSprite, deselectedSprite, xPosOffsetSelected, slideTweenDuration, unlockedColor, lockedColor,
             &NavigationButtons_C::GoToCityScreen, &NavigationButtons_C::GoToTeamScreen,
             &NavigationButtons_C::GoToTacticsScreen, &NavigationButtons_C::GoToKrtScreen,
             &NavigationButtons_C::GoToShop)
SCRIPT_CALLS(NavigationButtons_C, &NavigationButtons_C::ShowNavigationButtons)

void show_locked_message(const Ref<Node>& parent, Vector3 from, int level) {
  auto message = from_pool("LockedMessagePool", from + Vector3{100, 0, 0});
  if (!message) return;
  message->parent(parent);
  message->child(1)->get<Label>()->text = "UNLOCKS AT \nLEVEL " + std::to_string(level);
  message->activate(true);
}

static int unlock_level(int index) {
  return index == 0   ? PalvenorConfig::UNLOCK_CITY_SCREEN_LEVEL
         : index == 1 ? PalvenorConfig::UNLOCK_TEAMS_MENU_LEVEL
         : index == 2 ? PalvenorConfig::UNLOCK_TACTICS_SCREEN_LEVEL
                      : 0;
}
static bool is_locked(int index) { return GameLevelData::instance->PUnPlayedLevel() < unlock_level(index); }

void NavigationButtons_C::ShowNavigationButtons() {
  show_view("MainMenu", "NavigationButtons");
  for (int index : {1, 2, 0}) UpdateButtonView(index, is_locked(index));
}
void NavigationButtons_C::UpdateButtonView(int index, bool locked) {
  buttonLocks.at(std::size_t(index))->activate(locked);
  buttonBg.at(std::size_t(index))->color = locked ? lockedColor : unlockedColor;
}

bool NavigationButtons_C::report_if_locked(int index) const {
  if (!is_locked(index)) return false;
  show_locked_message(&node(), navigationButtons.at(std::size_t(index))->node().position(), unlock_level(index));
  return true;
}
void NavigationButtons_C::GoToCityScreen() {
  if (!report_if_locked(0)) UpdateButtons(0);  // there is no city screen yet
}
void NavigationButtons_C::GoToTeamScreen() {
  if (report_if_locked(1)) return;
  UpdateButtons(1);
  NavigationManager::instance->GoToTeamScreen();
}
void NavigationButtons_C::GoToTacticsScreen() {
  if (report_if_locked(2)) return;
  UpdateButtons(2);
  NavigationManager::instance->GoToTacticsScreen();
}
void NavigationButtons_C::GoToKrtScreen() {
  UpdateButtons(3);
  NavigationManager::instance->GoToKrtScreen();
}
void NavigationButtons_C::GoToShop() {
  UpdateButtons(4);
  NavigationManager::instance->GoToShop();
}

void NavigationButtons_C::UpdateButtons(int selected) {
  buttonPunchTween.complete();
  for (int i = 0; i < int(navigationButtons.size()); ++i) {
    const auto& button = navigationButtons[std::size_t(i)];
    const bool is_selected = i == selected;
    if (is_selected) {
      buttonPunchTween = slide_x(button, float(xPosOffsetSelected), slideTweenDuration).ease(Ease::in_quad);
      slide_y(selectIndicator->node().get<Rect>(), button->at().y, slideTweenDuration);
    } else button->x(0);
    buttonIcons.at(std::size_t(i))->picture = (is_selected ? selectedSprite : deselectedSprite).at(std::size_t(i));
  }
}

}  // namespace game
