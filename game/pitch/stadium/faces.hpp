// The faces of batter and bowler show how they feel about the last ball, also while the bowler returns to the mark. A
// batter who waits for the ball looks concentrated.
#pragma once
#include "engine/engine.hpp"
#include "game/core/people/character_mesh_handler.hpp"

namespace game {

void show_face(const Ref<Node>& heads, int character, Face face);

class Faces : public Component {
 public:
  Ref<Node> batter, bowler;  // their heads

  void show_laugh(bool is_batter);

  SCENE_CLASS(Faces)

 private:
  void enabled() override;
  void on_ball_started();
  void on_ball_released();
  void on_contact();
  void show_reactions();

  Face batter_face_ = Face::neutral, bowler_face_ = Face::neutral;
};

}  // namespace game
