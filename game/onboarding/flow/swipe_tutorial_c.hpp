// The finger that shows a new player how to swipe.
#pragma once
#include "engine/engine.hpp"

class SwipeTutorial_C : public Component {
 public:
  static inline Ref<SwipeTutorial_C>& instance = initially();
  void CloseTutorial() { node().activate(false); }
  SCENE_CLASS(SwipeTutorial_C)

 protected:
  void created() override { instance = this; }
};
