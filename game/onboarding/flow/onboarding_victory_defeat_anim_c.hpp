// The end of a level: won or lost, and what next.
#pragma once
#include "engine/ui/widgets.hpp"

class OnboardingVictoryDefeatAnim_C : public Component {
 public:
  static inline Ref<OnboardingVictoryDefeatAnim_C>& instance = initially();
  void ShowVictoryDefeatAnimation(bool target_reached);

  SCENE_CLASS(OnboardingVictoryDefeatAnim_C)
};
