#include "game/tutorial/task_box.hpp"

namespace game {

SCENE_FIELDS(TaskBox, tickHolder, tickBoxes, ticks, mainTick, objectiveText)

void TaskBox::show(const std::string& task, int done, int boxes) {
  objectiveText->text = task;
  for (std::size_t i = 0; i < ticks.size(); ++i) {
    tickBoxes.at(i)->activate(int(i) < boxes);
    ticks[i]->activate(int(i) < done);
  }
}

void TaskBox::start_above() {
  slide_.kill();
  mainTick->activate(false);
  tickHolder->at(tickHolder->home());
}
void TaskBox::slide_in(Ease way) {
  tickHolder->node().activate(true);
  slide_.kill();
  slide_ = slide_y(tickHolder, 0, 0.5).ease(way).real_time();
}
void TaskBox::complete() {
  constexpr float higher = 14;
  slide_.kill();
  slide_ = slide_y(tickHolder, higher, 0.5).delay(0.5).real_time().then([tick = mainTick] { tick->activate(true); });
}
void TaskBox::slide_out() {
  slide_.kill();
  slide_ = slide_y(tickHolder, tickHolder->home().y, 0.5).ease(Ease::in_back).real_time().then({this, &TaskBox::empty});
}
void TaskBox::empty() {
  show("", 0, 0);
  mainTick->activate(false);
  tickHolder->node().activate(false);
}

}  // namespace game
