// Bits of coloured paper, thrown up from its place each time it is shown.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Confetti : public Component {
 public:
  int count = 60;
  float force = 1500;   // units a second
  std::string picture;  // thrown up in place of paper
  SCENE_CLASS(Confetti)

 protected:
  void enabled() override;
  void update() override;

 private:
  struct Piece {
    Ref<Rect> paper;
    Vector2 at, speed;
    float turn;
  };
  std::vector<Piece> pieces_;
};

}  // namespace game
