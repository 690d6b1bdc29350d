// Bits of light that fly out and fade: all at once each time the node is shown, or in a stream.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Sparks : public Component {
 public:
  int count = 26;
  float force = 900;    // initial speed in units per second
  float cone = 180;     // degrees to either side of upwards
  float weight = 0;     // gravity; below 0 they rise
  float seconds = 0.9;  // lifetime of each
  float size = 70;
  bool streams = false;
  std::string picture = "ui/glint";
  Color color;
  void burst();
  SCENE_CLASS(Sparks)

 protected:
  void enabled() override { burst(); }
  void update() override;

 private:
  struct Spark {
    Ref<Rect> rect;
    Ref<Picture> light;
    Vector2 position, speed;
    float age, lifetime;
  };
  void restart_spark(Spark& spark, float age);
  std::vector<Spark> sparks_;
};

}  // namespace game
