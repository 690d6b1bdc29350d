// Keeps the last view of the old scene as a still picture in front of the new one, until that may be seen: behind the
// closed halves of a card or a closed curtain.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LastScene : public Component {
 public:
  // Shows the picture from this frame on. until_released: keep it until release() is called, for example because the
  // new scene is only temporary.
  static void hold(bool until_released = false);
  static void animate_part(const Ref<Node>& part);  // keeps a part moving: a still ring would look like a frozen game
  static void hide_unless_held();                   // something else hides the scene, or it is ready
  static void release();                            // at once, whatever it was waiting for
  static void refresh();  // before something above it disappears: replaces a shown picture with the current view

  // For code with an instance of its own.
  void show();  // unless nothing is drawn
  void hide();
  bool is_shown() const { return picture()->node().active(); }

  SCENE_CLASS(LastScene)

 private:
  void created() override;
  void force_hide() {
    is_held_ = false;
    hide();
  }
  Ref<Picture> picture() const { return node().find("Picture")->get<Picture>(); }
  bool is_held_ = false;
  Ref<Node> animated_part_;
};

}  // namespace game
