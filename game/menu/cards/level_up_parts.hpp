// Parts of LevelUpShow: the character that leaps out of the card, and the figures that have improved.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/timing_bar.hpp"

namespace game {

class ManFromCard : public Component {  // sits on the character's picture
 public:
  Ref<Picture> light;                  // silhouette that is shown before the character
  Ref<Node> ball, crack;               // the flying ball, and sparks where it hits
  void prepare_figure(int character);  // prepares the figure, still invisible
  void leap_out();
  double start_action();     // bats or bowls; returns the seconds until the ball is hit or released
  void freeze(bool frozen);  // freezes the figure at that moment
  void finish_action();      // the ball flies on
  void remove_figure();
  SCENE_CLASS(ManFromCard)

 protected:
  void disabled() override { remove_figure(); }

 private:
  Vector3 canvas_point(Vector3 world_point) const;  // converts to a point on the canvas
  void animate_ball(Vector3 to, float size, double seconds);
  void show_impact(Vector3 point);
  Routine hit_towards_camera();
  Routine bowl_at_wicket();
  Ref<Node> stage_;  // with the figure and a camera, far below all grounds
  bool is_batting_ = true;
};

class LevelUpFigures : public Component {
 public:
  Ref<Label> rating, more, gain;
  Ref<Rect> perfect, mark;  // the gold of the timing bar, and a mark at its old end
  Ref<Rect> changed;        // the part of the gold that is gained or lost
  Ref<Rect> pointer;        // a swipe on the bar
  Ref<ManFromCard> man;     // the character whose swipe is shown

  void show_upgrade(int character, int rating_before);  // call after the upgrade
  SCENE_CLASS(LevelUpFigures)

 private:
  Routine play_upgrade(int character, int rating_before);
  void zoom_to_change(float old_end, float new_end, bool is_upper_end);
  float bar_x(float fraction) const;  // converts a fraction of the whole bar to a position on its visible part
  void place_part(const Ref<Rect>& part, float from, float to) const;
  float visible_start_ = 0, visible_length_ = 1;
};

}  // namespace game
