// The buttons at the foot of the result screen. After an online match a rematch is offered for eight seconds, with a
// ring that runs out, or until he goes on; then, and after any other match, there is only the button that goes on.
// Beside it moves an advert.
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
  bool shows_a_way_on() const { return ContinueObject->node().active() || mainRematchRectTransform->node().active(); }
  void ShowContinueButton() { ShowContinueButtonAfterRematchButton(); }
  void ShowContinueButtonAfterRematchButton();
  void ShowContinueButtonDirectlyInTutorial();
  void EnableContinueButton();
  static float GetTweenDuration(std::int64_t difference);  // of a counter, in seconds
  static void CheckForRevertElixirPopup();                 // a lost match's fee can be won back
  void PlayReMatch();
  void go_on();  // he wants none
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
