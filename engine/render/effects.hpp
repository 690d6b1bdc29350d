// Trails and particles. They are only visual: nothing in a match may depend on them, and they have their own random
// numbers.
#pragma once
#include <deque>

#include "engine/engine.hpp"
#include "engine/render/material.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Trail : Component {  // a ribbon behind a moving node; mirrored parents don't affect its width
  float seconds = 0.35f, width = 0.14f;
  Color head{1, 1, 1, 0.8f}, tail{1, 1, 1, 0};
  MaterialPtr material;
  bool emitting = true;
  void clear();
  void on() { emitting = true; }
  void off() { emitting = false; }
  void enabled() override;
  void disabled() override;
  SCENE_CLASS(Trail)

 private:
  friend struct FrameBuilder;
  struct Point {
    Vector3 position;
    double time;
  };
  std::deque<Point> points_;
};

struct ParticleSystem : Component {
  // How many and for how long.
  float rate = 0;      // per second while playing
  int burst = 0;       // at once, each time it plays
  float duration = 1;  // of playing; looping systems begin again
  bool looping = false, plays_at_once = false;
  float delay = 0;  // before the burst
  // How each moves; sizes are in metres, and parents don't scale them.
  float life = 1, life_spread = 0.3f;
  float speed = 3, speed_spread = 1;
  float cone = 30;  // degrees around the node's up axis; 180: in all directions
  Vector3 box;      // around the node, where they begin
  float gravity = 9.8f, drag = 0;
  float size = 0.1f, end_size = 0.05f;
  float spin = 0;                           // degrees per second, either way
  float stretch = 0;                        // lengthens them along their flight, by so many seconds of it
  std::vector<Color> colors{{1, 1, 1, 1}};  // each particle gets one of them
  bool fades = true;
  MaterialPtr material;  // none: a soft dot that glows

  void play();
  void stop() { playing_ = false; }  // those in flight go on
  void clear();
  bool playing() const { return playing_; }
  std::size_t count() const { return particles_.size(); }

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(ParticleSystem)

 private:
  friend struct FrameBuilder;
  struct Particle {
    Vector3 position, speed;
    float age, life, angle, spin;
    Color color;
  };
  std::vector<Particle> particles_;
  bool playing_ = false, burst_due_ = false;
  double started_at_ = 0, last_time_ = 0, particles_due_ = 0;
};

}  // namespace rt
