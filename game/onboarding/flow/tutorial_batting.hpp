// The batter's part of a beginner's match: the ball hangs in the air until he swipes as the finger shows it. Once he
// has hit a six, it shows him the moment, too.
#pragma once
#include "game/core/palv_event_handler.hpp"

class TutorialBatting : public Component {
 public:
  int lateBatsmanInputCount = 0;  // balls of this innings that brought nothing, or his wicket
  int tutorialSixesCount = 0, allowedSixesInTutorial = 1;
  int deliveryResult = 0;

  static std::string GetEventKeyForTutorial104() { return "210|2|5|0|0|0|3"; }
  void OnInningsStart() { lateBatsmanInputCount = 0; }
  void ShowBattingTutorial();

  SCENE_CLASS(TutorialBatting)

 protected:
  void enabled() override;
  void update() override;
  void disabled() override { let_go(); }

 private:
  void hold_ball();
  void let_go();
  void outcome_known(const Texts& outcome);
  bool holds_ = false;
};
