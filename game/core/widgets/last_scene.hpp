// What the player saw before a scene began. It stays in front of the new one, as a still picture, until that can be
// seen: behind the closed halves of a card, or a closed curtain.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LastScene : public Component {
 public:
  // From this frame on. Until the next scene: the one that begins now only passes, and nobody sees it.
  static void stays(bool until_the_next_scene = false);
  static void gives_way();     // something else hides the scene, or it stands
  static void is_uncovered();  // what lay over it is about to go: if it stays, it looks like that from now on

  // For who has one of his own.
  void show();  // if anybody looks
  void hide();
  bool showing() const { return picture()->node().active(); }

  SCENE_CLASS(LastScene)

 private:
  void created() override;
  void passes_no_more() { only_passes_ = false, hide(); }
  Ref<Picture> picture() const { return node().find("Picture")->get<Picture>(); }
  bool only_passes_ = false;
};

}  // namespace game
