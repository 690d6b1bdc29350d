// The panel that covers everything while the game reconnects. It shows one text.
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
