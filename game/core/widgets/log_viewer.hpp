// The last lines of the log on the screen, for who looks for a fault on a device. It is hidden until someone knows how
// to ask for it.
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
