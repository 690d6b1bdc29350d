// Builds the tutorial's interface when the scene starts, from back to front.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OnboardingCanvasController : public Component {
 public:
  Template GameplayUIPrefab, onboardingBattingIntroObj, onboardingBowlingIntroObj, narrationControllerObj;
  void SetUpUIForIntro();

  SCENE_CLASS(OnboardingCanvasController)
};

}  // namespace game
