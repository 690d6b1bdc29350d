// How a fixture has ended, told once at home: both teams' cups, and whom or what he has won.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "records/league.hpp"

namespace game {

class LeagueMan;

class LeagueOver : public Component {
 public:
  Ref<Picture> home, away, his_logo, other_logo, ribbon;
  Ref<Label> title, his_name, other_name, his_cups, other_cups, won, how;
  Ref<LeagueMan> man;
  Ref<Node> coins, feast;
  static void tell(const records::LeagueResult& result);
  SCENE_CLASS(LeagueOver)

 private:
  void show(const records::LeagueResult& result);
};

}  // namespace game
