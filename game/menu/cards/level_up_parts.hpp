// Parts of LevelUpShow: the character that leaps out of the card, and the figures that have improved.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/timing_bar.hpp"

namespace game {

class ManFromCard : public Component {  // sits on the character's picture
 public:
  Ref<Picture> light;             // silhouette that is shown before the character
  Ref<Node> ball, crack;          // the flying ball, and sparks where it hits
  void get_ready(int character);  // prepares the figure, still invisible
  void leap();
  double play();       // plays a stroke or bowls; returns the seconds until the ball meets the bat or leaves the hand
  void hold(bool on);  // freezes the figure at that moment
  void finish();       // the ball flies on
  void leave();
  SCENE_CLASS(ManFromCard)

 protected:
  void disabled() override { leave(); }

 private:
  Vector3 seen(Vector3 place) const;  // converts to a point on the canvas
  void ball_flies(Vector3 to, float size, double seconds);
  void cracks(Vector3 place);
  Routine hits_it_at_you();
  Routine hits_the_wicket();
  Ref<Node> stage_;  // with the figure and a camera, far below all grounds
  bool bats_ = true;
};

class LevelUpFigures : public Component {
 public:
  Ref<Label> rating, more, gain;
  Ref<Rect> perfect, mark;  // the gold of the timing bar, and a mark at its old end
  Ref<Rect> changed;        // the part of the gold that is gained or lost
  Ref<Rect> pointer;        // a swipe on the bar
  Ref<ManFromCard> man;     // the character whose swipe is shown

  void come(int character, int rating_before);  // call after the upgrade
  SCENE_CLASS(LevelUpFigures)

 private:
  Routine tell(int character, int rating_before);
  void look_at(float one_end, float other_end, bool gold_is_before);
  float place_of(float share) const;  // converts a fraction of the whole bar to a position on its visible part
  void lay(const Ref<Rect>& part, float from, float to) const;
  float first_shown_ = 0, shown_ = 1;
};

}  // namespace game
