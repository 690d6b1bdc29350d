// Small behaviours that several menu screens use.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

// The button bounces when pressed, and can't be pressed again until that ends.
class PalvButtonTween : public Component {
 public:
  float width = -0.2f, height = -0.2f, zValue = 1, duration = 0.2f;
  void OnClick();
  SCENE_CLASS(PalvButtonTween)

 protected:
  void created() override;

 private:
  Ref<Button> thisButton;
};

// The entry fee of the next match, which is the price of the side. After a rise the plate unfolds and explains it.
class MatchPrice : public Component {
 public:
  Ref<Label> price, why;
  SCENE_CLASS(MatchPrice)

 protected:
  void update() override;
  void enabled() override;

 private:
  Routine explain_rise();
  static int& last_seen_price_;  // the price that the player saw last
};

class PalvCanvasHandler : public Component {  // switches the canvas on and off with its node
 public:
  SCENE_CLASS(PalvCanvasHandler)

 protected:
  void enabled() override;
  void disabled() override;
};

class Autorotate : public Component {
 public:
  Vector3 rotationSpeed;  // degrees per second
  bool localSpace = false;
  SCENE_CLASS(Autorotate)

 protected:
  void update() override;
};

class ClosesPopUp : public Component {  // for a pop-up that only needs a close button
 public:
  std::string pop_up;
  void close();
  SCENE_CLASS(ClosesPopUp)
};

class BgPatternScroll : public Component {  // scrolls the material's texture
 public:
  float scrollSpeedX = 0.1f, scrollSpeedY = 0.1f, multiplier = 1;
  SCENE_CLASS(BgPatternScroll)

 protected:
  void started() override;
  void update() override;

 private:
  Ref<MeshRenderer> rend;
  double started_at_ = 0;
};

class DisableUI : public Component {  // for close buttons: removes the node
 public:
  void ToggleHighping() { node().destroy(); }
  void ToggleLowDownload() { node().destroy(); }
  void DisableObj();
  void DisableParentObj() { node().parent()->activate(false); }
  SCENE_CLASS(DisableUI)
};

class BoxBlur : public Component {  // blurs what lies behind its node
 public:
  int Iterations = 0, DownRes = 0;  // the renderer ignores DownRes

  // ---- promised: the game itself calls none of these
  void activateBoxBlur(int iterations, int downRes);
  void deactivateBoxBlur();

  SCENE_CLASS(BoxBlur)

 private:
  Ref<Blur> blur_;
};

}  // namespace game
