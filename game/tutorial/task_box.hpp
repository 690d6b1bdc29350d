// The box with the player's task and its progress. It slides in from above, while the coach says the same at the
// bottom, so they don't overlap.
#pragma once
#include "engine/engine.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class TaskBox : public Component {
 public:
  Ref<Rect> tickHolder;
  std::vector<Ref<Node>> tickBoxes, ticks;
  Ref<Node> mainTick;
  Ref<Label> objectiveText;
  Ref<Label> ballsLeft;  // hidden unless a level limits the balls

  void show(const std::string& task, int done_count, int box_count);
  void hide_above();  // off the screen
  void slide_in(Ease ease = Ease::out_back);
  void complete();
  void slide_out();  // then clears the box

  SCENE_CLASS(TaskBox)

 private:
  void clear();
  Tween slide_animation_;
};

}  // namespace game
