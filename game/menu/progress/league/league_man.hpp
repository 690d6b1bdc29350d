// The character to be won, in the shirt of the player's league team, as a moving figure from the knees up.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LeagueMan : public Component {
 public:
  void show_character(int character, const std::string& team);
  SCENE_CLASS(LeagueMan)

 protected:
  void late_update() override;
  void disabled() override { remove_figure(); }

 private:
  void remove_figure();
  void update_camera();
  Routine play_gestures();
  int character_ = -1;
  Ref<Node> stage_;  // far below all grounds
  Vector2 picture_size_;
};

}  // namespace game
