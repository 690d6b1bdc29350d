// The card of one character in the choice of the next batter or bowler.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class PlayerSelectionCard_C : public Component {
 public:
  Ref<Picture> role, charBackgroundImage, charImage;
  Ref<Node> levelholder, HighLightImage;
  Ref<Rect> tickImage, thisRectTransform;  // the second: all that moves when the card shakes or is pressed
  Ref<Label> lblLevelNumber, nameText;
  bool isStatic = false;  // doesn't shake
  int charId = 0;
  bool isCardHighLighted = false;
  int teamOrderIndex = 0;
  bool isAlreadyUsed = false;

  void UpdateCardView(int character);
  void UpdateLevelNumber();
  int GetCharId() const { return charId; }
  void HighLightCard();
  void TurnOffHighLightImage();

  SCENE_CLASS(PlayerSelectionCard_C)

 private:
  void enabled() override;
  void disabled() override;
  void shake();
  void stop_shaking();
  Tween shakeTween;
};

}  // namespace game
