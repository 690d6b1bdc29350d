// Parts of a dashboard or of its list of levels.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class DashboardStadium : public Component {  // a level: its stadium, entry fee and lock
 public:
  Ref<Picture> stadiumImage, movingStadium;
  Ref<Button> button;
  Ref<Label> levelText, entryFeeText;
  Ref<Node> lockedImage;
  int stadiumID = 0;  // promised: never read

  void SetDataToStadiums(int id, const std::string& picture);
  void PlayScaleAnimation() { animate_scale(2); }
  void StopScaleAnimation() { animate_scale(1); }
  void OnClick();
  SCENE_CLASS(DashboardStadium)

 private:
  void animate_scale(float to);
  Tween tweenAnim;
};

class DashboardButtons_C : public Component {  // a button's notification badge
 public:
  Ref<Node> notificationParent, notificationShine;
  Ref<Label> notificationCounterText;
  Ref<Node> icon;

  void SHowNotification(int count);  // 0: a badge without a number

  // ---- promised: the game itself calls none of these
  void DisableNotification();

  SCENE_CLASS(DashboardButtons_C)

 private:
  Tween tween;
};

}  // namespace game
