#include "game/menu/parts/menu_parts.hpp"

namespace game {

SCENE_FIELDS(MenuParts, level, lockedLevel, badge, bar, list, career)

void MenuParts::started() {
  level->SetDataToStadiums(0, "ui/arena_0");
  lockedLevel->SetDataToStadiums(6, "ui/arena_6");
  for (int i = 0; i < 3; ++i) {  // played, current, locked
    auto& card = *career.at(std::size_t(i));
    card.levelNumber = i + 1;
    card.SetTextIndex();
    card.DisplayLevelScreen(i < 2, i == 1);
    card.SetStarScreen(2 - i);
  }
  badge->SHowNotification(3);
  bar->UpdateProgressWithAnimation(130, 100, 50);
  for (int i = 1; i <= 500; ++i)
    list->scrollListData.push_back(
        {std::to_string(i), "Cricketer " + std::to_string(i), "ui/emblem_" + std::to_string(i % 10)});
  list->UpdateUI();
  list->scrollRect->position({0, 1});
}

}  // namespace game
