#include "game/tutorial/task_box.hpp"

namespace game {

SCENE_FIELDS(TaskBox, tickHolder, tickBoxes, ticks, mainTick, objectiveText, ballsLeft)

void TaskBox::show(const std::string& task, int done_count, int box_count) {
  objectiveText->text = task;
  for (std::size_t i = 0; i < ticks.size(); ++i) {
    tickBoxes.at(i)->activate(int(i) < box_count);
    ticks[i]->activate(int(i) < done_count);
  }
}

void TaskBox::hide_above() {
  slide_animation_.kill();
  mainTick->activate(false);
  tickHolder->at(tickHolder->initial_position());
}
void TaskBox::slide_in(Ease ease) {
  tickHolder->node().activate(true);
  slide_animation_.kill();
  slide_animation_ = slide_y(tickHolder, 0, 0.5).ease(ease).real_time();
}
void TaskBox::complete() {
  constexpr float completed_y = 14;
  slide_animation_.kill();
  slide_animation_ =
      slide_y(tickHolder, completed_y, 0.5).delay(0.5).real_time().then([tick = mainTick] { tick->activate(true); });
}
void TaskBox::slide_out() {
  slide_animation_.kill();
  slide_animation_ = slide_y(tickHolder, tickHolder->initial_position().y, 0.5)
                         .ease(Ease::in_back)
                         .real_time()
                         .then({this, &TaskBox::clear});
}
void TaskBox::clear() {
  show("", 0, 0);
  mainTick->activate(false);
  tickHolder->node().activate(false);
}

}  // namespace game
