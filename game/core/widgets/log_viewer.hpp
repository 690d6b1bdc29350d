// Shows the last lines of the log on the screen, to find faults on a device. It is hidden by default.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LogViewer : public Component {
 public:
  Ref<Label> lines;
  int most = 40;
  void Close() { node().activate(false); }
  SCENE_CLASS(LogViewer)

 protected:
  void update() override;
};

}  // namespace game
