// Shows how to move the batter across the crease. It opens once per device, as soon as the player may do so.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/moving_picture.hpp"

namespace game {

class BatsmanPositionGifPopUp : public Component {
 public:
  Ref<MovingPicture> rawImage;
  Ref<Node> recoverButtonRect;
  float speed = 0.1f;        // film frames per game frame
  std::string AdFileName;    // name of the film
  bool isGifLoaded = false;  // promised: never read
  Tween playButtonScaleTween;

  void AnimatedGifDrawer();
  void DestroyPopup();

  SCENE_CLASS(BatsmanPositionGifPopUp)

 protected:
  void enabled() override;
};

struct PlayerPrefsManager {  // 1: the pop-up was shown
  static int GetBatmanPositionTutorialValue();
  static void SetBatmanPositionTutorialValue(int value);
};

}  // namespace game
