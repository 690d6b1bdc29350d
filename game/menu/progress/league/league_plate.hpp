// A small league display: the day, the cups of both teams and the player's own cups of today. A touch opens the league
// screen. On the dashboard, cups of the last match fly to it after all other animations.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class DailyProgress_C;

class LeaguePlate : public Component {
 public:
  Ref<DailyProgress_C> score;
  Ref<Label> day;
  Ref<Picture> prize;           // the character to be won
  Ref<Node> match_day;          // shown on match day
  std::vector<Ref<Node>> ours;  // marks of the player's team, at home or away
  bool brings_cups = true;      // animates the cups of the last match; on the dashboard
  void open();
  SCENE_CLASS(LeaguePlate)

 protected:
  void enabled() override;
  void disabled() override { cancel_calls(this); }

 private:
  void refresh();
  void show_league();
  Routine play_cup_animation();
  bool is_cup_animation_playing_ = false;
};

}  // namespace game
