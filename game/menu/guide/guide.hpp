// Leads through a screen: numbered tutorials made of stages, which call operations of the screen by name.
//   <Guide> <stages tutorial="0" seconds="2.5" begins="Tour.ShowButton(3)"/> ... </Guide>
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

struct GuideStage {
  int tutorial = 0;
  float seconds = 0;  // then the next one begins by itself; 0: it waits for next()
  Event<> begins;
  SCENE_RECORD(tutorial, seconds, begins)
};

class Guide : public Component {
 public:
  std::vector<GuideStage> stages;  // those of a tutorial stand together, in their order

  void begin(int tutorial, int stage = 0);
  void jump(int stage);  // of the present tutorial; past the last one it ends
  void next() { jump(stage_ + 1); }
  void end();
  bool running() const { return stage_ >= 0; }
  int stage() const { return stage_; }  // of the present tutorial; none: -1

  SCENE_CLASS(Guide)

 private:
  int tutorial_ = 0, stage_ = -1;
};

}  // namespace game
