// Small behaviours that menus are put together from.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class PalvButtonTween : public Component {  // a button jumps when it is pressed, and can't be pressed meanwhile
 public:
  float width = -0.2f, height = -0.2f, zValue = 1, duration = 0.2f;
  void OnClick();
  SCENE_CLASS(PalvButtonTween)

 protected:
  void created() override;

 private:
  Ref<Button> thisButton;
};

// What the next match costs: the price of the side. When it has risen, the plate unfolds and says why.
class MatchPrice : public Component {
 public:
  Ref<Label> price, why;
  SCENE_CLASS(MatchPrice)

 protected:
  void update() override;
  void enabled() override;

 private:
  Routine tell_why();
  static int& seen_;  // the price that he knows
};

class PalvCanvasHandler : public Component {  // a canvas goes with its node's activity
 public:
  SCENE_CLASS(PalvCanvasHandler)

 protected:
  void enabled() override;
  void disabled() override;
};

class Autorotate : public Component {
 public:
  Vector3 rotationSpeed;  // degrees a second
  bool localSpace = false;
  SCENE_CLASS(Autorotate)

 protected:
  void update() override;
};

class ClosesPopUp : public Component {  // a pop-up that needs nothing but a way out
 public:
  std::string pop_up;
  void close();
  SCENE_CLASS(ClosesPopUp)
};

class BgPatternScroll : public Component {  // the material's picture wanders
 public:
  float scrollSpeedX = 0.1f, scrollSpeedY = 0.1f, multiplier = 1;
  SCENE_CLASS(BgPatternScroll)

 protected:
  void started() override;
  void update() override;

 private:
  Ref<MeshRenderer> rend;
  double since_ = 0;
};

class DisableUI : public Component {  // what close buttons do: they remove the node
 public:
  void ToggleHighping() { node().destroy(); }
  void ToggleLowDownload() { node().destroy(); }
  void DisableObj();
  void DisableParentObj() { node().parent()->activate(false); }
  SCENE_CLASS(DisableUI)
};

class BoxBlur : public Component {  // softens what lies behind its node
 public:
  int Iterations = 0, DownRes = 0;  // the second is the renderer's own affair

  // ---- promised: the game itself calls none of these
  void activateBoxBlur(int iterations, int downRes);
  void deactivateBoxBlur();

  SCENE_CLASS(BoxBlur)

 private:
  Ref<Blur> blur_;
};

}  // namespace game
