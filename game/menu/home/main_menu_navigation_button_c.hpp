// A button of the menu's bottom bar. The selected one is larger, with arrows towards the neighbouring panels.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class MainMenuNavigationButton_C : public Component {
 public:
  Ref<Rect> icon, leftArrow, rightArrow;
  Ref<Rect> layout;  // the plate below the icon; opens when the button is selected
  Ref<Node> buttonLabel, notificationHolder;
  Ref<Label> notificationCount;

  void SetActiveState(bool showRightArrow, bool showLeftArrow);
  void SetInActiveState();
  SCENE_CLASS(MainMenuNavigationButton_C)

 private:
  void stop_animations();
};

}  // namespace game
