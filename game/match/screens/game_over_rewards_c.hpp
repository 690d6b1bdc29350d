// The buttons at the bottom of the result screen. After an online match, a rematch is offered for eight seconds. After
// that, and after all other matches, there is only the button to continue.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class GameOverRewards_C : public Component {
 public:
  Ref<Rect> ContinueObject, mainRematchRectTransform;
  Ref<Button> mainRematchButton, adButton;
  Ref<Group> mainRematchCanvasGroup;
  Ref<Label> rematchTimerText;
  Ref<Picture> rematchTimerFillImage;
  bool hasWon = false;

  void ShowUI(bool won);
  Task<> HideUI();
  void ResetAllUi() { ResetButtons(); }
  void ResetButtons();
  void SetStateofRematchButton();
  void ShowRematchButtonAnimation();
  bool is_any_button_shown() const {
    return ContinueObject->node().active() || mainRematchRectTransform->node().active();
  }
  void ShowContinueButton() { ShowContinueButtonAfterRematchButton(); }
  void ShowContinueButtonAfterRematchButton();
  void ShowContinueButtonDirectlyInTutorial();
  void EnableContinueButton();
  static float GetTweenDuration(std::int64_t difference);  // of a counter, in seconds
  static void CheckForRevertElixirPopup();                 // offers to win back the fee of a lost match
  void PlayReMatch();
  void go_on();  // the player wants no rematch
  void OnClickContinueButton();
  void OnClickAdButton();

  SCENE_CLASS(GameOverRewards_C)

 private:
  void UpdateTimerForRematchButtonl();
  void StartCountdownBySecondForRematch();
  void hide_rematch() { mainRematchRectTransform->node().activate(false); }
  int timeLeftForRematch = 0;  // seconds
};

}  // namespace game
