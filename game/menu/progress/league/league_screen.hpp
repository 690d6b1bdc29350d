// The league screen: both teams, the character to be won, the player's cups of today, and what earns more.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class DailyProgress_C;
class LeagueMan;
class MatchDetails_C;

class LeagueScreen : public Component {
 public:
  Ref<DailyProgress_C> progress;
  Ref<MatchDetails_C> fixtures;
  Ref<Picture> home, away;  // backgrounds in the teams' colours
  Ref<LeagueMan> man;       // the character to be won
  Ref<Label> title, home_name, away_name;
  std::vector<Ref<Label>> adds;      // what earns a cup in a match
  Ref<Node> more, done;              // shown if more cups can be earned today, or not
  std::vector<Ref<Node>> ours;       // marks of the player's team, at home or away
  std::vector<Ref<Node>> running;    // mark the running day
  std::vector<Ref<Node>> match_day;  // shown on match day
  void refresh();
  void show_fixtures();
  void close();
  SCENE_CLASS(LeagueScreen)

 protected:
  void enabled() override;
  void started() override;
};

}  // namespace game
