// Covers the menu so that nothing else can be pressed. It shows a spinner while something is in progress, or a PLAY
// button to a player who hasn't played yet.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ClickBlocker_C : public Component {
 public:
  static Ref<ClickBlocker_C>& instance;
  Ref<Node> objHolder, playButton;
  Ref<Picture> LoadingImage;
  std::string LoadingSprite = "ui/loader";
  bool isPanelActivated = false;

  void OpenClickBlocker();
  void CloseClickBlocker();
  void ShowClickBlockerForSpecificTime(float seconds);
  void SetDashboardPlayButtonState(bool shown);  // false: the spinner
  void place_spinner(Vector2 position);          // places the spinner there instead of at the bottom of the screen
  void PlayGame();
  void go_to_settings();  // lets a new player change the language; returning to the dashboard opens the blocker again

  SCENE_CLASS(ClickBlocker_C)

 protected:
  void created() override { instance = this; }

 private:
  Tween spin_;
};

}  // namespace game
