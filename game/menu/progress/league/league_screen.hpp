// The league's screen: two teams against each other, the man to be won, what he has added today and what adds more.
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
  Ref<Picture> home, away;  // their colours
  Ref<LeagueMan> man;       // to be won
  Ref<Label> title, home_name, away_name;
  std::vector<Ref<Label>> adds;      // what a match can do for a cup each
  Ref<Node> more, done;              // there are more today, or not
  std::vector<Ref<Node>> ours;       // at home or away
  std::vector<Ref<Node>> running;    // marks the day
  std::vector<Ref<Node>> match_day;  // only then
  void show();
  void show_fixtures();
  void close();
  SCENE_CLASS(LeagueScreen)

 protected:
  void enabled() override;
  void started() override;
};

}  // namespace game
