// Bowling in a beginner's match: what the bot bowls to the player.
#pragma once
#include "engine/tween/tween.hpp"
#include "game/core/event_bus.hpp"

namespace game {

class Bowling_M;
class PlayerIndicator;
class TutorialController_C;

class TutorialBowling : public Component {
 public:
  int lateBowlingInputCount = 0, deliverySpeedWindow = 0;  // badly timed balls; timing of the last one

  std::vector<Color> bowlerTimingIndicatorColors;  // of the mark: idle, soon, now
  std::array<double, 3> playerIndicatorTimings{0.7, 0.9, 0.25};
  Ref<Node> bowlerHead, bowlerFielderHead;         // place of the mark before and after the run-up
  Ref<PlayerIndicator> playerIndicator;            // for the lesson only
  float bowlingStartTime = 0, bowlingEndTime = 0;  // when the player took and released the card
  double timeScaleDelay = 0.2, speedFactorDelay = 0.5;

  static std::string delivery(int over, int ball);
  void Init(Ref<TutorialController_C> lessons, Ref<Bowling_M> bowling, Ref<PlayerIndicator> mark);
  void OnUpdatingScores();

  // ---- the lesson with a card that is held until the mark turns green; no match starts it
  void StartOfNewOver(int index, int level);
  void OnDeliveryBeingSelected(int level, int index);
  void ShowBowlingTutorialForFourthLevel();
  void ShowBowlingTutorialForFifthLevel();  // repeats the lesson at the next run-up, after two badly timed balls
  void PlayBowlingSecondTutorialCompleted();
  void StartPlayerIndicatorAnimation();
  void CheckIfTutorialCompletedProperly();
  void OnDeliverySelected();

  // ---- promised: the game itself calls none of these
  void OnBowlerRunupEnded(const Quaternion&);
  void SetVideoTutorialCompleted(int value);

  SCENE_CLASS(TutorialBowling)

 protected:
  void enabled() override;

 private:
  void on_card_picked();
  void create_mark();
  void show_mark(bool on);
  void hide_mark() { show_mark(false); }
  void place_mark(const Ref<Node>& place);
  void reset_mark_color();
  void OnArrowTutorial1Ended();
  void OnArrowTutorialEnded();
  void SetTutorialBowlingData();
  void show_cards();
  void hide_cards();
  void send_speed();
  void stop_time() { time_scale(0); }
  void on_run_up_start();
  Ref<TutorialController_C> lessons_;
  Ref<Bowling_M> bowling_;
  Ref<PlayerIndicator> match_mark_;
  Sequence colorSequence;
  void on_shot();
  void on_speed(const Texts& speed);
};

}  // namespace game
