// Leads the player through a screen. Numbered tutorials consist of stages, which call functions of the screen by name:
//   <Guide> <stages tutorial="0" seconds="2.5" begins="Tour.ShowButton(3)"/> ... </Guide>
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

struct GuideStage {
  int tutorial = 0;
  float seconds = 0;  // until the next stage begins; 0: waits for next()
  Event<> begins;
  SCENE_RECORD(tutorial, seconds, begins)
};

class Guide : public Component {
 public:
  std::vector<GuideStage> stages;  // in order, with all stages of a tutorial together

  void start_tutorial(int tutorial, int stage = 0);
  void jump(int stage);  // within the current tutorial; past its last stage the tutorial ends
  void next() { jump(stage_ + 1); }
  void end();
  bool is_running() const { return stage_ >= 0; }
  int stage() const { return stage_; }  // within the current tutorial; -1 if none is running

  SCENE_CLASS(Guide)

 private:
  int tutorial_ = 0, stage_ = -1;
};

}  // namespace game
