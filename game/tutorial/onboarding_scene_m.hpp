// The root of the tutorial's scene, which is loaded again for every level. It selects the first screen, the map or a
// level to retry, and starts levels.
#pragma once
#include "engine/engine.hpp"

namespace game {

class OnboardingScene_M : public Component {
 public:
  enum class GameMode { None, battingIntro, batting, bowlingIntro, bowling, TimmingIntro };
  static Ref<OnboardingScene_M>& instance;
  static bool& isRetryEnabled;  // the level is played again, with easier balls

  GameMode currentGameMode = GameMode::None, currentIntroMode = GameMode::None;

  bool IsPlayerBatting() const { return currentGameMode == GameMode::batting; }
  void SetCurrentGameMode(GameMode mode);
  void StartLevel(int level);

  SCENE_CLASS(OnboardingScene_M)

 protected:
  void created() override;
  void started() override;

 private:
  void PrepareGame();
  void SetRetryLevel();
  static void CheckForArenaLevel();
  void AutoStartBattingIntro();
  void StartBattingIntro();
  void StartBowlingIntro();
  Routine StartNewInningsForBatting(int level);
  Routine StartNewInningsForBowling(int level);
  Routine PlayInitCoachSound();
  Routine show_match_card();  // shows both sides and the task
  bool shows_match_card_ = true;
};

}  // namespace game
