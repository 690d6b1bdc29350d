// As large as its parent has room for, but at most so many times its own size: what a tall phone adds isn't left empty.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class FillsRoom : public Widget {
 public:
  float most = 1.25f;
  SCENE_CLASS(FillsRoom)

 protected:
  void enabled() override { late_update(); }
  void late_update() override;
};

}  // namespace game
