// Keeps the last view of the old scene as a still picture in front of the new one, until that may be seen: behind the
// closed halves of a card or a closed curtain.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LastScene : public Component {
 public:
  // From this frame on. until_it_goes: keep the picture until goes() is called, for example because the new scene is
  // only temporary.
  static void stays(bool until_it_goes = false);
  static void moves_on(const Ref<Node>& part);  // keeps a part moving: a still ring would look like a frozen game
  static void gives_way();                      // something else hides the scene, or it is ready
  static void goes();                           // at once, whatever it was waiting for
  static void is_uncovered();  // before something above it disappears: replaces a shown picture with the current view

  // For code with an instance of its own.
  void show();  // unless nothing is drawn
  void hide();
  bool showing() const { return picture()->node().active(); }

  SCENE_CLASS(LastScene)

 private:
  void created() override;
  void passes_no_more() { waits_ = false, hide(); }
  Ref<Picture> picture() const { return node().find("Picture")->get<Picture>(); }
  bool waits_ = false;
  Ref<Node> moving_;
};

}  // namespace game
