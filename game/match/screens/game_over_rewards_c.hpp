// The buttons at the foot of the result screen. Against the local virtual server there is only the one that goes on.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

class GameOverRewards_C : public Component {
 public:
  Ref<Rect> ContinueObject;
  bool hasWon = false;

  void ShowUI(bool won);
  Task<> HideUI();
  void ResetAllUi() { ResetButtons(); }
  void ResetButtons();
  void EnableContinueButton();
  static float GetTweenDuration(std::int64_t difference);  // of a counter, in seconds
  void ShowContinueButtonDirectlyInTutorial();
  void OnClickContinueButton();

  SCENE_CLASS(GameOverRewards_C)
};
