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

  void hero_laughs(bool bats);

  SCENE_CLASS(Faces)

 private:
  void enabled() override;
  void ball_begins();
  void ball_comes();
  void ball_is_hit_or_missed();
  void they_see();

  Face batter_feels_ = Face::usual, bowler_feels_ = Face::usual;
};

}  // namespace game
