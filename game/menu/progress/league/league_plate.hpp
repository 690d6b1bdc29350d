// The league in small: the day, both teams' cups and his own of today. A touch opens the league's screen. One lies at
// home, at the feet of his man: cups that a match has brought fly there when all else is home.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class DailyProgress_C;

class LeaguePlate : public Component {
 public:
  Ref<DailyProgress_C> score;
  Ref<Label> day;
  Ref<Picture> prize;           // the man to be won
  Ref<Node> match_day;          // shines then
  std::vector<Ref<Node>> ours;  // at home or away
  bool brings_cups = true;      // of the last match: at home
  void open();
  SCENE_CLASS(LeaguePlate)

 protected:
  void enabled() override;
  void disabled() override { cancel_calls(this); }

 private:
  void refresh();
  void show();
  Routine bring_cups();
  bool cups_come_ = false;
};

}  // namespace game
