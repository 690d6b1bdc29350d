// A camera's flash in the stands, each time in another place of its parent.
#pragma once
#include "engine/engine.hpp"

namespace game {

class Twinkles : public Component {
 public:
  float every = 0.9f;
  SCENE_CLASS(Twinkles)

 protected:
  void created() override;
  void update() override;

 private:
  double next_flash_at_ = 0;
};

}  // namespace game
