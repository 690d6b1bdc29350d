// What LevelUpShow is put together from: the man himself, who leaps out of his card, and what he is better at now.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/timing_bar.hpp"

namespace game {

class ManFromCard : public Component {  // on the picture that shows him
 public:
  Ref<Picture> light;             // his shape, before one knows him
  void get_ready(int character);  // unseen
  void leap();
  void play();  // a stroke, or a ball; bat and ball meet after half a second
  void leave();
  SCENE_CLASS(ManFromCard)

 protected:
  void disabled() override { leave(); }

 private:
  Ref<Node> stage_;  // with him and a camera, far below all grounds
};

class LevelUpFigures : public Component {
 public:
  Ref<Label> rating, more, gain;
  Ref<Rect> perfect, changed;  // the gold of the timing bar, and the part of it that comes or goes
  Ref<Rect> pointer;           // a swipe, as the bar shows it
  Ref<ManFromCard> man;        // whose swipe it is

  void come(int character, int rating_before);  // after his upgrade
  SCENE_CLASS(LevelUpFigures)

 private:
  Routine tell(int character, int rating_before);
  void lay(const Ref<Rect>& part, float from, float to) const;  // shares of a whole bar, which is larger than this one
};

}  // namespace game
