// Shows, once for each device, how the batter steps across his crease: as soon as the player may do so.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/moving_picture.hpp"

namespace game {

class BatsmanPositionGifPopUp : public Component {
 public:
  Ref<MovingPicture> rawImage;
  Ref<Node> recoverButtonRect;
  float speed = 0.1f;      // frames of the film in one of the game's
  std::string AdFileName;  // of the film
  bool isGifLoaded = false;
  Tween playButtonScaleTween;

  void AnimatedGifDrawer();
  void DestroyPopup();

  SCENE_CLASS(BatsmanPositionGifPopUp)

 protected:
  void enabled() override;
};

struct PlayerPrefsManager {  // 1: the pop-up has been opened
  static int GetBatmanPositionTutorialValue();
  static void SetBatmanPositionTutorialValue(int value);
};

}  // namespace game
