// The colours that represent a jersey in logos and on the stands.
#pragma once
#include "engine/engine.hpp"

namespace game {

struct ColorData {
  static const Color& GetTeamColor(int jersey);  // 0 to 20
  static constexpr Color neutralColor{0.78f, 0.62f, 0.62f};
  static Color GetNeutralColor() { return neutralColor; }
};

}  // namespace game
