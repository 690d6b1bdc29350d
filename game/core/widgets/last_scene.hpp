// What the player saw before a scene began. It stays in front of the new one, as a still picture, until that can be
// seen: behind the closed halves of a card, or a closed curtain.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LastScene : public Component {
 public:
  // From this frame on. Until it goes: the scene that begins now only passes and nobody sees it, or who asks says when.
  static void stays(bool until_it_goes = false);
  static void moves_on(const Ref<Node>& part);  // what turned there: a still ring would look like a game that hangs
  static void gives_way();                      // something else hides the scene, or it stands
  static void goes();                           // now, whatever it was to wait for
  static void is_uncovered();  // what lay over it is about to go: if it stays, it looks like that from now on

  // For who has one of his own.
  void show();  // if anybody looks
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
