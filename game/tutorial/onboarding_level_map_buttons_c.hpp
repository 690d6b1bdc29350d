// A ground on the tutorial's map: its picture, and the pop-up that starts its level. For a new player the level starts
// by itself, in a replay with a button.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OnboardingLevelMapButtons_C : public Component {
 public:
  enum class State { locked, in_progress, completed };

  int levelIndex = 0;
  Ref<Button> stadiumButton, playButton;
  Ref<Picture> stadiumPicture, popUpBg, timerImage;
  Ref<Node> lockIcon, tickobj, countDownHolder, rewards;
  Ref<Rect> flagRect;
  Ref<Group> highlightImgCG, glowImgCG, popUpCG;
  std::vector<std::string> popupStateSprites;  // locked or in progress; completed
  Ref<Label> objectiveText, tuorialTypeText, tutorialStatustext, gemCountText, coinCountText, levelText, countDownText;

  void SetData(int levelToCompare, int completedLevel);
  void UpdateStateonLevelUpdate(int currentLevel);
  void UpdateCompletionState();  // call it when the level was just won
  void SetStateOfButtons(bool usable);
  void OpenPopUp();  // called by a tap on the ground
  void PlayTutorial();
  void begin_now();
  void ClosePopUp();
  void ScaleDownPopupDirectly();

  SCENE_CLASS(OnboardingLevelMapButtons_C)

 private:
  void show_state(State state);
  void ShowPopUp();
  void StartAutoStartLevel();
  void start_countdown();
  void count_down();
  void show_countdown();
  bool can_be_pressed() const;  // false while the map moves; for a new player, true only for the next ground

  State state_ = State::locked;
  int countDownValue = 10;  // seconds; continues if the pop-up was closed
  bool isPopupOpen = false, isPlayButtonClicked = false, is_counting_down_ = false;
};

}  // namespace game
