// The picture of the first screen: a batter seen from behind, and the ball that approaches. It covers screens of any
// shape, and all its parts move slightly.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OpeningPicture : public Component {
 public:
  Ref<Node> stage, batter, ball;
  std::vector<Ref<Picture>> flashes;  // photographers in the stands
  SCENE_CLASS(OpeningPicture)

 protected:
  void started() override { start(Appear()); }
  void update() override;

 private:
  Routine Appear();
};

}  // namespace game
