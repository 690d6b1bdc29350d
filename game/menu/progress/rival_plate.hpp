// The player's rival at home: who it is, how it stands between them, and when they can meet again.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class RivalPlate : public Component {
 public:
  Ref<Label> claim, score;
  Ref<Picture> face;
  bool show();  // false: he has none
  static void open_career();
  SCENE_CLASS(RivalPlate)
};

}  // namespace game
