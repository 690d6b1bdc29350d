// The league at home: the day, both teams' cups and his own of today, at the feet of his man. A touch opens the
// league's screen. Cups that a match has brought fly to it when all else is home.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class DailyProgress_C;

class LeaguePlate : public Component {
 public:
  Ref<DailyProgress_C> score;
  Ref<Label> day;
  Ref<Node> match_day;  // shines then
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
