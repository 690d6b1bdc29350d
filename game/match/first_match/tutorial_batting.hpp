// Batting help in a beginner's match: the ball stops in the air until the player swipes as shown, or anywhere into the
// green. After the first six it stops later, which also teaches the timing.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

class TutorialBatting : public Component {
 public:
  int lateBatsmanInputCount = 0;  // balls of this innings without a run or with a wicket
  int tutorialSixesCount = 0, allowedSixesInTutorial = 1;
  int deliveryResult = 0;
  int battingTutCompletedIndex = -1;  // promised: never read
  bool batsmanHitOffside = false;     // where to hit the current ball

  static std::string GetEventKeyForTutorial104() { return "210|2|5|0|0|0|3"; }
  void OnInningsStart() {
    lateBatsmanInputCount = 0;
    battingTutCompletedIndex = -1;
  }
  void ShowBattingTutorial();

  // ---- the lesson that waits for one tap and plays the right shot; no match starts it
  void SetBattingTutorialData(int level);
  void ShowBattingTutorial(int levelNumber);  // pauses the match
  void StartBattingVideoTutorial();
  void Send104ValueToTheServer();  // after the player's tap
  void SetVideoTutorialCompleted(int value);
  void OnBatsmanInputRecieved(const Texts& shot);
  void OnUpdatingScores();

  // ---- promised: the game itself calls none of these
  void ResetBatsmanLateInputCount();

  SCENE_CLASS(TutorialBatting)

 protected:
  void enabled() override;
  void update() override;
  void disabled() override { release_ball(); }

 private:
  void hold_ball();
  void release_ball();
  void stop_time() { time_scale(0); }
  void play_shot(bool offside);
  void on_outcome(const Texts& outcome);
  bool is_holding_ = false;
};

}  // namespace game
