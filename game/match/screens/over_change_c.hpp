// The screen between two overs: coloured stripes sweep in, then the next role and the score appear.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OverChange_M;

class OverChange_C : public Component {
 public:
  static Event<>& OnOverChangeUIShown;
  std::vector<Ref<Rect>> whitePanels, bluePanels, orangePanels, purplePanels;  // from the right, from the left
  Ref<Rect> titleHolder, roleHolder, scoreHolder;
  Ref<Picture> RoleImg;
  std::vector<std::string> roleSprites;  // batting, bowling
  Ref<Label> targetText;
  std::vector<Ref<Label>> balls;  // results of the over's balls; may be empty
  Ref<OverChange_M> overChange_M;

  void Init(Ref<OverChange_M> logic);  // moves everything out of sight
  void ShowOverChangeScreen() { start(run()); }
  virtual void PopulateUI();
  void StartNewOver();

  SCENE_CLASS(OverChange_C)

 protected:
  double display_seconds_ = 1.5;  // seconds that the screen stays

 private:
  Routine run();
  void show_over_balls();
  void OverChangeAnim();
  void ResetOverChangeAnim();
  void ShowBGAnimation();
  void ResetBgPos();
  void CloseOverChangeView();
  // Delay before the screen appears: after a wicket, and in all other cases.
  static constexpr Wait wfsOnOut = seconds(0.1), wfs_02 = seconds(0.2);
  static constexpr float startPosX = 1200, endPosX = 0, tweenDuration = 0.5f;
};

}  // namespace game
