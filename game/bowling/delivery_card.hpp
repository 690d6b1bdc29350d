// A card that shows a type of delivery: its name, and a ball that moves as it will on the pitch, seen by the bowler.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

class DeliveryCard : public Component {
 public:
  Ref<Rect> ball;
  std::vector<Ref<Rect>> trail;
  Ref<Label> title;
  Ref<Picture> face;
  float height = 150;  // of the ball's way across the card

  void show(int delivery_type);
  Vector2 ball_at(float part) const;  // of its way

  SCENE_CLASS(DeliveryCard, ball, trail, title, face, height)

 protected:
  void update() override;

 private:
  int movement_ = 0;
  bool spins_ = false;
  float seconds_ = 1;
};

class SwipeFinger : public Component {  // shows how to swipe: up from the card, again and again
 public:
  float distance = 420, seconds = 1.4f;
  SCENE_CLASS(SwipeFinger, distance, seconds)

 protected:
  void update() override;
};
