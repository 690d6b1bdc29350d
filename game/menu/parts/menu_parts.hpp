// Fills scenes/menu_parts, which shows parts that no screen of the game uses yet.
#pragma once
#include "engine/engine.hpp"
#include "game/core/widgets/pooled_scroll_rect.hpp"
#include "game/core/widgets/progress_bar_c.hpp"
#include "game/menu/parts/dashboard_parts.hpp"
#include "game/menu/progress/level_screen_c.hpp"

namespace game {

class MenuParts : public Component {
 public:
  Ref<DashboardStadium> level, lockedLevel;
  Ref<DashboardButtons_C> badge;
  Ref<ProgressBar_C> bar;
  Ref<PooledScrollRect> list;
  std::vector<Ref<LevelCardObjectEntry_C>> career;
  SCENE_CLASS(MenuParts)

 protected:
  void started() override;
};

}  // namespace game
