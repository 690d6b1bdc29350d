// Fills scenes/menu_parts, where parts can be looked at that no screen shows yet.
#pragma once
#include "engine/engine.hpp"
#include "game/progression/level_screen_c.hpp"
#include "game/ui/dashboard_parts.hpp"
#include "game/ui/pooled_scroll_rect.hpp"
#include "game/ui/progress_bar_c.hpp"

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
