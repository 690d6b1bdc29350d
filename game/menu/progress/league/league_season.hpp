// A made-up season for scenes/league, where the league's screen can be looked at: it starts an hour ago. In the menu a
// script begins one: call make_up_season 1 (hours since its first day began).
#pragma once
#include "engine/engine.hpp"

namespace game {

class LeagueScreen;

class LeagueSeason : public Component {
 public:
  Ref<LeagueScreen> screen;
  std::int64_t start = 0;                            // of the present fixture's first day
  static std::int64_t make_up_season(double hours);  // its start
  void show();
  SCENE_CLASS(LeagueSeason)

 protected:
  void started() override;
};

}  // namespace game
