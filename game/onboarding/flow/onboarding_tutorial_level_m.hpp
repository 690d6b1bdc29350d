// The levels of the tutorial, and how far the player has come.
#pragma once
#include "engine/engine.hpp"
#include "game/onboarding/flow/level_records.hpp"

class OnboardingTutorialLevel_M : public Component {
 public:
  static inline Ref<OnboardingTutorialLevel_M>& instance = initially();
  OnboardingLevelsSO allLevels;
  OnboardingBattingLevelScriptableObject battingLevelScriptableObject;
  OnboardingBowlingLevelScriptableObject bowlingLevelScriptableObject;

  static int GetActiveTutorialLevelNumber();
  static void SetActiveLevel(int level);
  void SetbattingLevelScriptableObject(int level);
  void SetBowlingLevelScriptableObject(int level);
  std::string GetDeliveryType() const;  // the key of the next ball of a batting level

  SCENE_CLASS(OnboardingTutorialLevel_M)

 protected:
  void created() override;
};
