// The bowling part of a beginner's match: what the bot bowls to him. Beside it stands a lesson in which he holds a card
// until a mark over his bowler turns green; nothing in a match begins that one.
#pragma once
#include "engine/tween/tween.hpp"
#include "game/core/event_bus.hpp"

namespace game {

class Bowling_M;
class PlayerIndicator;
class TutorialController_C;

class TutorialBowling : public Component {
 public:
  int lateBowlingInputCount = 0, deliverySpeedWindow = 0;  // balls let go at the wrong moment; how the last one was

  std::vector<Color> bowlerTimingIndicatorColors;  // of the mark: at rest, soon, now
  std::array<double, 3> playerIndicatorTimings{0.7, 0.9, 0.25};
  Ref<Node> bowlerHead, bowlerFielderHead;         // the mark hangs there before the run-up, and after it
  Ref<PlayerIndicator> playerIndicator;            // the lesson's own
  float bowlingStartTime = 0, bowlingEndTime = 0;  // of the card in his hand
  double timeScaleDelay = 0.2, speedFactorDelay = 0.5;

  static std::string delivery(int over, int ball);
  void Init(Ref<TutorialController_C> lessons, Ref<Bowling_M> bowling, Ref<PlayerIndicator> mark);
  void OnUpdatingScores();

  // ---- the lesson with the card
  void StartOfNewOver(int index, int level);
  void OnDeliveryBeingSelected(int level, int index);
  void ShowBowlingTutorialForFourthLevel();
  void ShowBowlingTutorialForFifthLevel();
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
  void card_picked();
  void create_mark();
  void show_mark(bool on);
  void hide_mark() { show_mark(false); }
  void hang_mark(const Ref<Node>& place);
  void color_mark(std::size_t color);
  void OnArrowTutorial1Ended();
  void OnArrowTutorialEnded();
  void SetTutorialBowlingData();
  void show_cards();
  void hide_cards();
  void give_speed();
  void stand_still() { time_scale(0); }
  void run_up_starts();
  Ref<TutorialController_C> lessons_;
  Ref<Bowling_M> bowling_;
  Ref<PlayerIndicator> mark_of_the_match_;
  Sequence colorSequence;
  void shot_known();
  void speed_known(const Texts& speed);
};

}  // namespace game
