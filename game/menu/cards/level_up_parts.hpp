// What LevelUpShow is put together from: the man himself, who leaps out of his card, and what he is better at now.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/timing_bar.hpp"

namespace game {

class ManFromCard : public Component {  // on the picture that shows him
 public:
  Ref<Picture> light;             // his shape, before one knows him
  Ref<Node> ball, crack;          // in the air; sparks where it hits
  void get_ready(int character);  // unseen
  void leap();
  double play();       // a stroke, or a ball: so many seconds until it is on his bat, or leaves his hand
  void hold(bool on);  // there
  void finish();       // and off it flies
  void leave();
  SCENE_CLASS(ManFromCard)

 protected:
  void disabled() override { leave(); }

 private:
  Vector3 seen(Vector3 place) const;  // on the canvas
  void ball_flies(Vector3 to, float size, double seconds);
  void cracks(Vector3 place);
  Routine hits_it_at_you();
  Routine hits_the_wicket();
  Ref<Node> stage_;  // with him and a camera, far below all grounds
  bool bats_ = true;
};

class LevelUpFigures : public Component {
 public:
  Ref<Label> rating, more, gain;
  Ref<Rect> perfect, mark;  // the gold of the timing bar, and where it ended before
  Ref<Rect> changed;        // the part of it that comes or goes
  Ref<Rect> pointer;        // a swipe, as the bar shows it
  Ref<ManFromCard> man;     // whose swipe it is

  void come(int character, int rating_before);  // after his upgrade
  SCENE_CLASS(LevelUpFigures)

 private:
  Routine tell(int character, int rating_before);
  void look_at(float one_end, float other_end, bool gold_is_before);
  float place_of(float share) const;  // of a whole bar, on the part of it that is shown
  void lay(const Ref<Rect>& part, float from, float to) const;
  float first_shown_ = 0, shown_ = 1;
};

}  // namespace game
