// Shows on the dashboard that something is free today: the calendar's reward or a spin of the wheel.
#pragma once
#include "engine/engine.hpp"

namespace game {

class FreeToday : public Component {
 public:
  std::vector<Ref<Node>> marks;
  bool wheel = false;
  bool is_free() const;
  SCENE_CLASS(FreeToday)

 protected:
  void update() override;
};

}  // namespace game
