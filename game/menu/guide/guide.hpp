// Leads the player through a screen in stages, which call functions of the screen by name:
//   <Guide> <stages seconds="2.5" begins="Tour.ShowButton(3)"/> ... </Guide>
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

struct GuideStage {
  float seconds = 0;  // until the next stage begins; 0: waits for next()
  Event<> begins;
  SCENE_RECORD(seconds, begins)
};

class Guide : public Component {
 public:
  std::vector<GuideStage> stages;

  void jump(int stage);  // past the last stage the guide ends
  void next() { jump(stage_ + 1); }
  void end();
  bool is_running() const { return stage_ >= 0; }
  int stage() const { return stage_; }  // -1 if it isn't running

  SCENE_CLASS(Guide)

 private:
  int stage_ = -1;
};

}  // namespace game
