// Bits of coloured paper that fly up each time the node is shown.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Confetti : public Component {
 public:
  int count = 60;
  float force = 1500;   // units per second
  std::string picture;  // thrown instead of paper
  SCENE_CLASS(Confetti)

 protected:
  void enabled() override;
  void update() override;

 private:
  struct Piece {
    Ref<Rect> paper;
    Vector2 position, speed;
    float turn;
  };
  std::vector<Piece> pieces_;
};

}  // namespace game
