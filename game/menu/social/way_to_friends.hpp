// Says how friends on other computers get here or, to a guest, where he is. In the menu it says who is there, as soon
// as somebody is: whoever waits for an opponent isn't seen otherwise.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class WayToFriends : public Component {
 public:
  Ref<Node> plate;  // shown while there is something to say
  Ref<Label> text;
  bool in_full = false;  // with all that the friend's computer needs
  SCENE_CLASS(WayToFriends)

 protected:
  void enabled() override;

 private:
  void look_around();
  bool asks_ = false;
};

}  // namespace game
