// The root of the tutorial's scene: which level runs, and how.
#pragma once
#include "engine/engine.hpp"

class OnboardingScene_M : public Component {
 public:
  enum class GameMode { None, battingIntro, batting, bowlingIntro, bowling, TimmingIntro };
  static inline Ref<OnboardingScene_M>& instance = initially();
  static inline bool& isRetryEnabled = initially(false);  // the level is played again, with easier records

  GameMode currentGameMode = GameMode::None, currentIntroMode = GameMode::None;

  bool IsPlayerBatting() const { return currentGameMode == GameMode::batting; }
  void SetCurrentGameMode(GameMode mode);

  SCENE_CLASS(OnboardingScene_M)

 protected:
  void created() override;
  void started() override;
};
