// A card that shows a type of delivery: an arrow, and a ball that moves as it will on the pitch, seen by the bowler.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

std::string delivery_arrow(int delivery_type);  // the picture of a type

class DeliveryCard : public Component {
 public:
  Ref<Rect> ball;
  Ref<Picture> arrow;

  void show(int delivery_type);
  SCENE_CLASS(DeliveryCard)

 protected:
  void update() override;

 private:
  Vector2 ball_at(float part) const;  // of its way along the arrow
  int movement_ = 0;
  bool turns_ = false;
  float seconds_ = 1;
};

class SwipeFinger : public Component {  // shows how to swipe: up from the card, again and again
 public:
  float distance = 420, seconds = 1.4f;
  SCENE_CLASS(SwipeFinger)

 protected:
  void enabled() override;
  void update() override;

 private:
  double begun_ = 0;  // whoever sees it first sees it at the card
};

}  // namespace game
