// A card for a type of delivery: an arrow, and a ball that moves along it as on the pitch, from the bowler's view.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

std::string delivery_arrow(int delivery_type);  // the picture for a type

class DeliveryCard : public Component {
 public:
  Ref<Rect> ball;
  Ref<Picture> arrow;

  void show(int delivery_type);
  SCENE_CLASS(DeliveryCard)

 protected:
  void update() override;

 private:
  Vector2 ball_at(float fraction) const;  // at this fraction of the arrow
  int movement_ = 0;
  bool turns_ = false;
  float seconds_ = 1;
};

class SwipeFinger : public Component {  // the hint for a swipe: moves up from the card, repeatedly
 public:
  float distance = 420, seconds = 1.4f;
  SCENE_CLASS(SwipeFinger)

 protected:
  void enabled() override;
  void update() override;

 private:
  double start_time_ = 0;  // restarts at the card when it becomes visible
};

}  // namespace game
