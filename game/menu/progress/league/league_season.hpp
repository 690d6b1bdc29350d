// A made-up season for scenes/league, which shows the league screen on its own. It starts an hour ago. In the menu a
// script can start one: call make_up_season 1 (hours since its first day began).
#pragma once
#include "engine/engine.hpp"

namespace game {

class LeagueScreen;

class LeagueSeason : public Component {
 public:
  Ref<LeagueScreen> screen;
  std::int64_t start = 0;                            // first day of the current fixture
  static std::int64_t make_up_season(double hours);  // returns its start
  void show();
  SCENE_CLASS(LeagueSeason)

 protected:
  void started() override;
};

}  // namespace game
