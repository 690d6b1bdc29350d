// The character to be won, in the shirt of the player's league team, as a moving figure from the knees up.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LeagueMan : public Component {
 public:
  void come(int character, const std::string& team);
  SCENE_CLASS(LeagueMan)

 protected:
  void late_update() override;
  void disabled() override { leave(); }

 private:
  void leave();
  void look_at_him();
  Routine passes_the_time();
  int who_ = -1;
  Ref<Node> stage_;  // far below all grounds
  Vector2 size_;     // of the picture
};

}  // namespace game
