// Bars for a character's abilities. The screen that shows a character sets the values first. No layout uses the bars
// yet.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

struct CharCardAttributes {  // fractions of a full bar, except for energy, which is a number
  static float& playerBattingAttributesValue;
  static float& playerBowlingAttributesValue;
  static float& playerFieldingAttributesValue;
  static float& playerMaxEnergyLevel;
  static float& playerEnergyAttributesValue;

  // ---- promised: the game itself calls none of these
  static float UpdateAttributeBatting(int value) { return playerBattingAttributesValue = float(value + 1) / 7; }
  static float UpdateAttributeBowling(int value) {
    return playerBowlingAttributesValue = value < 0 ? 0 : float(value + 1) / 5;
  }
  static float UpdateAttributeFielding(int dive) {
    return playerFieldingAttributesValue = dive == 0 ? 0.3f : dive == 1 ? 0.6f : 0.9f;
  }
  static float MaxEnergyCount(int value) { return playerMaxEnergyLevel = float(value > 15 ? value - 15 : 15); }
  static float UpdateAttributeEnergy(int value) { return playerEnergyAttributesValue = float(value); }
};

class CharCardAttributeHolder_C : public Component {
 public:
  int attributesId = 0;  // batting, bowling, fielding, energy
  Ref<Picture> fillImage;
  SCENE_CLASS(CharCardAttributeHolder_C)

 protected:
  void enabled() override { FillAttributes(); }

 private:
  void FillAttributes();
};

}  // namespace game
