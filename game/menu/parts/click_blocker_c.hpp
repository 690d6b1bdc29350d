// Lies over the menu so that nothing else can be pressed: with a spinner while something is under way, or with a play
// button of its own for a player who hasn't played yet.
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
  void SetDashboardPlayButtonState(bool shown);  // else the spinner
  void wait_at(Vector2 place);                   // the spinner turns there, not at the screen's foot
  void PlayGame();
  void go_to_settings();  // who doesn't read English needs them first; on the way back the dashboard opens this again

  SCENE_CLASS(ClickBlocker_C)

 protected:
  void created() override { instance = this; }

 private:
  Tween spin_;
};

}  // namespace game
