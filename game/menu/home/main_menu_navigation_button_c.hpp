// A button of the bar at the bottom of the menu. The chosen one grows, and arrows beside it say where more is.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class MainMenuNavigationButton_C : public Component {
 public:
  Ref<Rect> icon, leftArrow, rightArrow;
  Ref<Rect> layout;  // the plate below it, which opens when it is chosen
  Ref<Node> buttonLabel, notificationHolder;
  Ref<Label> notificationCount;

  void SetActiveState(bool showRightArrow, bool showLeftArrow);
  void SetInActiveState();
  SCENE_CLASS(MainMenuNavigationButton_C)

 private:
  void stop();
};

}  // namespace game
