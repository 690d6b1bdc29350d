// A side's first batsman, large on the card of an innings: he greets, and then shows what his side has to do.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class FirstBatsman : public Component {
 public:
  void come(int character, int jersey, int shoes, bool at_once = false);
  void stay_unknown();  // a shadow, until he comes again
  void act(bool bats);  // he swings his bat, or throws a ball up
  void leave();

  SCENE_CLASS(FirstBatsman)

 protected:
  void created() override;
  void update() override;
  void disabled() override { leave(); }

 private:
  Ref<Node> stage_;  // with him and a camera, far below all grounds; only while the card is shown
};

}  // namespace game
