// Tall phones have more room in one direction only. What grows with it fills it; the rest keeps its size.
#pragma once
#include "engine/ui/widgets.hpp"

namespace rt {

class Grows : public Widget {  // with its parent, which on most phones is as high as `with`
 public:
  float with = 1000, least = 1, most = 1.3f;
  SCENE_CLASS(Grows)

 private:
  void enabled() override { late_update(); }
  void late_update() override;
};

}  // namespace rt
