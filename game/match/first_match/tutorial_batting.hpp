// The batter's part of a beginner's match: the ball hangs in the air until he swipes as the finger shows it, or
// anywhere into the green. Once he has hit a six, it shows him the moment, too. Beside it stands a lesson that waits
// for one tap and plays the right shot for it; nothing in a match begins that one.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

class TutorialBatting : public Component {
 public:
  int lateBatsmanInputCount = 0;  // balls of this innings that brought nothing, or his wicket
  int tutorialSixesCount = 0, allowedSixesInTutorial = 1;
  int deliveryResult = 0;
  int battingTutCompletedIndex = -1;
  bool batsmanHitOffside = false;  // that is where the present ball should be hit

  static std::string GetEventKeyForTutorial104() { return "210|2|5|0|0|0|3"; }
  void OnInningsStart() { lateBatsmanInputCount = 0, battingTutCompletedIndex = -1; }
  void ShowBattingTutorial();

  // ---- the lesson with the tap
  void SetBattingTutorialData(int level);
  void ShowBattingTutorial(int levelNumber);  // the match stands still
  void StartBattingVideoTutorial();
  void Send104ValueToTheServer();  // he has tapped
  void SetVideoTutorialCompleted(int value);
  void OnBatsmanInputRecieved(const Texts& shot);
  void OnUpdatingScores();

  // ---- promised: the game itself calls none of these
  void ResetBatsmanLateInputCount();

  SCENE_CLASS(TutorialBatting)

 protected:
  void enabled() override;
  void update() override;
  void disabled() override { let_go(); }

 private:
  void hold_ball();
  void let_go();
  void stand_still() { time_scale(0); }
  void play(bool offside);
  void outcome_known(const Texts& outcome);
  bool holds_ = false;
};

}  // namespace game
