// The lessons of a match: a film about batting or bowling, the card that is held until the bowler is ready, the
// batter's four directions, and what the power-ups do. No match opens them by itself: developers' keys and scripts do.
#pragma once

#include "engine/engine.hpp"
#include "engine/ui/moving_picture.hpp"

namespace game {

class BpDetector;
class TutorialManager;

class FingerAnimation : public Component {  // the gestures of a hand, by number
 public:
  void trigger(int gesture);  // 3: taps; 5: lets go; any other: presses and holds
  SCENE_CLASS(FingerAnimation)

 protected:
  void disabled() override { moves_.kill(); }

 private:
  Tween moves_;
};

struct TutorialData {  // of the hand that shows a step
  Vector2 startPos, endPos, startScale{1, 1};
  SCENE_RECORD(startPos, endPos, startScale)
};

class TutorialController_C : public Component {
 public:
  static Ref<TutorialController_C>& instance;
  static int& battingTutorialId;  // the next step: directions 0 to 3, power-ups 4 and 5

  // ---- the screen
  Ref<Node> tutorialMask, bowlingTutPanel, battingTutPanel;
  Ref<Label> tutorialHeader, gifHolderText, bowlingCardText;
  Ref<Node> nextButton, doneButton, replayButton, skipButton, battingVideoSkipButton, battingPowerUpNextButton;
  Ref<MovingPicture> videoPlayer, battingVideoPlayer, gifHOlder;  // each in a picture of its own
  std::string bowlingClip, battingClip;
  Ref<Bar> videoLengthSlider;
  Ref<Node> bowlingTut1stFrame, battingTut1stFrame;  // until the film is there
  Ref<FingerAnimation> fingerAnimator;
  Ref<Rect> fingerSprite;                  // a hand that stands still
  std::vector<TutorialData> tutorialData;  // none, or one

  // ---- bowling
  std::vector<Ref<Rect>> cards;
  Ref<Node> pitch, bowlerCardsPanel, bowlerImage;
  Ref<Rect> deliveryHolder, endPoint;  // what holds the card, and where it is dragged to
  Ref<Node> bowlingPowerUpButton;
  Ref<FingerAnimation> bowlingPowerupFingerAnim;

  // ---- batting: four directions, then two power-ups
  std::vector<Ref<Node>> battingButtons, sectorImages;
  std::vector<Ref<FingerAnimation>> battingFingerAnimators;
  Ref<Label> PowerUpDescription;
  Ref<Picture> PowerUpImage;
  std::vector<std::string> powerupSprites;  // super shot, bounce indicator, super ball

  bool isVideoPlaying = false, isCardSelected = false, onFingerDragComplete = false;
  double timer = 0, videoLength = 0;  // of the film that runs, in seconds
  int selectedCardIndex = 0;
  Vector2 pointer;  // where the card was touched
  Vector3 bpdetectorStartPosition{0, 0, 5.3f};
  float speed = 1.5f;
  Ref<BpDetector> bpDetector;  // a marker for the lesson alone

  void Init(Ref<TutorialManager> manager, Ref<BpDetector> marker);
  void ShowTutorialObject(bool on) { node().activate(on); }
  void DisableTutorial();

  // ---- films
  void ShowInningsStartTutorial();
  void StartVideoTutorial(const std::string& clip);
  void StopVideoTutorial();
  void SkipVideoTutorial();
  void ReplayVideo();
  void DisableDummySpriteToGifHolder();

  // ---- the film of the card that is held
  void StartBowlingTutorial();
  void ShowFingerLiftAnimation();
  void ResetTutorial();
  void Replay();  // whatever has just ended
  void ShowBowlingPowerupTutorial();

  // ---- batting
  void StartBattingTutorial();
  void StartBattingTutorialDelay();
  void SkipBattingVideoTutorial();
  void ShowNextBattingTutorial();
  void ShowBattingPowerUpTutorial();
  void OnUserInputRecieved();

  // ---- a card to hold, while the match waits
  void SetBowlingTutorialData();
  void SetBattingTutorialData() { bowlerCardsPanel->activate(false); }
  void ShowAllCards();
  void OnDeliveryCardSelected(int card);
  void OnDeliveryCardRelease();
  void DestroyBpDetectorobjct();

  // ---- the hand
  void DeactivateFingerAnimObjects(bool on);
  void SetFingerAnimationPosition();
  void PlayFingerAnimation(int gesture);
  void DeactivateFingerImage(bool status);

  // ---- promised: the game itself calls none of these
  void OnVideoCompleted() { StopVideoTutorial(); }
  void DeactivateBowlerCardsAndFingerObject(bool on);
  void HideOtherCards();

  SCENE_CLASS(TutorialController_C)

 protected:
  void created() override;
  void update() override;
  void disabled() override;

 private:
  void hear_keys();
  void play(const Ref<MovingPicture>& player, const std::string& clip);
  void no_film();
  void describe(int sprite, const char* words);
  void end_of_bowling();
  void hide_batting_buttons();
  void next_directions();
  Routine drag_card();
  void card_is_lifted();
  Routine show_directions_later();
  Ref<TutorialManager> manager_;
  Ref<BpDetector> marker_;  // of the match
  Vector2 startPos, defaultBowlCardPos;
};

class LessonCard : public Component, public Touchable {  // is held until the bowler is ready
 public:
  Ref<TutorialController_C> lesson;
  bool touch_down(const Touch& touch) override;
  void touch_up(const Touch&) override { lesson->OnDeliveryCardRelease(); }
  SCENE_CLASS(LessonCard)
};

}  // namespace game
