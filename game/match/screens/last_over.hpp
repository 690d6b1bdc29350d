// While he chooses who bowls next, the player sees his last over, which of its balls were on the best spots, and what
// to do next.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LastOver : public Component {
 public:
  std::vector<Ref<Picture>> balls;
  Ref<Label> advice;
  Ref<Rect> panel;  // is lower without it
  SCENE_CLASS(LastOver)

 protected:
  void enabled() override;
};

}  // namespace game
