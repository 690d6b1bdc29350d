// Tells the player how friends on other computers can join, or tells a guest whose server this is. In the menu it also
// shows when somebody is online, because players who search for an opponent are not visible elsewhere.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class WayToFriends : public Component {
 public:
  Ref<Node> plate;  // shown while there is something to say
  Ref<Label> text;
  bool in_full = false;  // with the full instructions for the friend's computer
  SCENE_CLASS(WayToFriends)

 protected:
  void enabled() override;

 private:
  void update_online_players();
  bool is_request_pending_ = false;
};

}  // namespace game
