// Trails and particles. They are only for the eye: nothing in a match may depend on them, and their chance is their
// own.
#pragma once
#include <deque>

#include "engine/engine.hpp"
#include "engine/render/material.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Trail : Component {  // a ribbon behind a moving node; its width isn't mirrored with its parents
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
  friend struct Gathering;
  struct Point {
    Vector3 at;
    double time;
  };
  std::deque<Point> points_;
};

struct ParticleSystem : Component {
  // how many and for how long
  float rate = 0;      // a second while playing
  int burst = 0;       // at once at each play
  float duration = 1;  // of playing; looping systems go on
  bool looping = false, plays_at_once = false;
  float delay = 0;  // before the burst
  // how each moves; sizes in metres, not scaled by parents
  float life = 1, life_spread = 0.3f;
  float speed = 3, speed_spread = 1;
  float cone = 30;  // degrees round the node's up axis; 180: all around
  Vector3 box;      // where they begin, around the node
  float gravity = 9.8f, drag = 0;
  float size = 0.1f, end_size = 0.05f;
  float spin = 0;                           // degrees a second, either way
  float stretch = 0;                        // lengthens along the flight, in seconds of it
  std::vector<Color> colors{{1, 1, 1, 1}};  // one is drawn for each particle
  bool fades = true;
  MaterialPtr material;  // none: a soft dot that shines

  void play();
  void stop() { playing_ = false; }  // those that fly go on
  void clear();
  bool playing() const { return playing_; }
  std::size_t count() const { return flying_.size(); }

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(ParticleSystem)

 private:
  friend struct Gathering;
  struct Particle {
    Vector3 at, speed;
    float age, life, turn, spin;
    Color color;
  };
  std::vector<Particle> flying_;
  bool playing_ = false, burst_due_ = false;
  double begun_ = 0, last_ = 0, owed_ = 0;
};

}  // namespace rt
