// The lessons of a match: a video about batting or bowling, the card that is held until the bowler is ready, the four
// batting directions, and the power-ups. No match opens them; only developers' keys and scripts do.
#pragma once

#include "engine/engine.hpp"
#include "engine/ui/moving_picture.hpp"

namespace game {

class BpDetector;
class TutorialManager;

class FingerAnimation : public Component {  // gestures of a hand, by number
 public:
  void trigger(int gesture);  // 3: tap; 5: release; any other: press and hold
  SCENE_CLASS(FingerAnimation)

 protected:
  void disabled() override { moves_.kill(); }

 private:
  Tween moves_;
};

struct TutorialData {  // movement of the hand that shows a step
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
  Ref<MovingPicture> videoPlayer, battingVideoPlayer, gifHOlder;  // each in its own picture
  std::string bowlingClip, battingClip;
  Ref<Bar> videoLengthSlider;
  Ref<Node> bowlingTut1stFrame, battingTut1stFrame;  // shown until the video is ready
  Ref<FingerAnimation> fingerAnimator;
  Ref<Rect> fingerSprite;                  // a still hand
  std::vector<TutorialData> tutorialData;  // at most one

  // ---- bowling
  std::vector<Ref<Rect>> cards;
  Ref<Node> pitch, bowlerCardsPanel, bowlerImage;
  Ref<Rect> deliveryHolder, endPoint;  // the card's holder, and where it is dragged to
  Ref<Node> bowlingPowerUpButton;
  Ref<FingerAnimation> bowlingPowerupFingerAnim;

  // ---- batting: four directions, then two power-ups
  std::vector<Ref<Node>> battingButtons, sectorImages;
  std::vector<Ref<FingerAnimation>> battingFingerAnimators;
  Ref<Label> PowerUpDescription;
  Ref<Picture> PowerUpImage;
  std::vector<std::string> powerupSprites;  // super shot, bounce indicator, super ball

  bool isVideoPlaying = false, isCardSelected = false, onFingerDragComplete = false;
  double timer = 0, videoLength = 0;  // of the running video, in seconds
  int selectedCardIndex = 0;
  Vector2 pointer;  // where the card was touched
  Vector3 bpdetectorStartPosition{0, 0, 5.3f};
  float speed = 1.5f;
  Ref<BpDetector> bpDetector;  // a marker for the lesson only

  void Init(Ref<TutorialManager> manager, Ref<BpDetector> marker);
  void ShowTutorialObject(bool on) { node().activate(on); }
  void DisableTutorial();

  // ---- videos
  void ShowInningsStartTutorial();
  void StartVideoTutorial(const std::string& clip);
  void StopVideoTutorial();
  void SkipVideoTutorial();
  void ReplayVideo();
  void DisableDummySpriteToGifHolder();

  // ---- demonstration of the card that is held
  void StartBowlingTutorial();
  void ShowFingerLiftAnimation();
  void ResetTutorial();
  void Replay();  // the last video or demonstration
  void ShowBowlingPowerupTutorial();

  // ---- batting
  void StartBattingTutorial();
  void StartBattingTutorialDelay();
  void SkipBattingVideoTutorial();
  void ShowNextBattingTutorial();
  void ShowBattingPowerUpTutorial();
  void OnUserInputRecieved();

  // ---- a card to hold while the match is paused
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
  void handle_keys();
  void play(const Ref<MovingPicture>& player, const std::string& clip);
  void stop_videos();
  void describe(int sprite, const char* words);
  void mark_bowling_done();
  void hide_batting_buttons();
  void show_next_direction();
  Routine drag_card();
  void on_card_lifted();
  Routine show_directions_later();
  Ref<TutorialManager> manager_;
  Ref<BpDetector> marker_;  // the match's own marker
  Vector2 startPos, defaultBowlCardPos;
};

class LessonCard : public Component, public Touchable {  // held until the bowler is ready
 public:
  Ref<TutorialController_C> lesson;
  bool touch_down(const Touch& touch) override;
  void touch_up(const Touch&) override { lesson->OnDeliveryCardRelease(); }
  SCENE_CLASS(LessonCard)
};

}  // namespace game
