// The panel over everything while the game finds its way back: one text.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ReconnectPrefab : public Component {
 public:
  Ref<Label> reconnectingText;
  SCENE_CLASS(ReconnectPrefab)
};

}  // namespace game
