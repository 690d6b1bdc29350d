// Tall phones have more room in one direction only. Elements with this component grow into it; the others keep their
// size.
#pragma once
#include "engine/ui/widgets.hpp"

namespace rt {

class Grows : public Widget {  // grows with its parent, which is `with` high on most phones
 public:
  float with = 1000, least = 1, most = 1.3f;
  SCENE_CLASS(Grows)

 private:
  void enabled() override { late_update(); }
  void late_update() override;
};

}  // namespace rt
