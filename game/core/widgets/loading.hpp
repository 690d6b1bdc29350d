// An overlay that says "wait", until it is hidden or its time is over.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Loading : public Component {
 public:
  static Ref<Loading>& instance;
  float minimumLoadTime = 5;

  void ShowLoading();
  void HideLoading() { loadingFinished = true; }
  SCENE_CLASS(Loading)

 protected:
  void created() override;
  void update() override;

 private:
  void SnapHide();
  Routine time_out();
  Ref<Rect> panel_rect;
  bool minimumWaitFinished = false, loadingFinished = false;
};

}  // namespace game
