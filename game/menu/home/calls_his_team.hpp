// Waiting-screen animation: the player's first batsman hits a ball in the player's stadium, and the team runs out.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CallsHisTeam : public Component {  // sits on the batsman's picture
 public:
  Ref<Node> ball, stadium, team;

  SCENE_CLASS(CallsHisTeam)

 protected:
  void enabled() override;
  void update() override;
  void disabled() override { reset(); }

 private:
  void reset();
  Routine play_stroke();
  void show_team();
  Vector3 contact_point() const;
  Ref<Node> stage_;
};

}  // namespace game
