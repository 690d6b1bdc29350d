// The picture on which the game opens: a batter, seen from behind, and the ball that comes at him. Its stage covers the
// screen whatever its shape, and nothing on it stands quite still.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OpeningPicture : public Component {
 public:
  Ref<Node> stage, batter, ball;
  std::vector<Ref<Picture>> flashes;  // of the cameras in the stands
  SCENE_CLASS(OpeningPicture)

 protected:
  void started() override { start(Appear()); }
  void update() override;

 private:
  Routine Appear();
};

}  // namespace game
