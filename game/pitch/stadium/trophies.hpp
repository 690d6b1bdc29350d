// What the hero of a wicket holds up, to show how it fell: the caught ball or a stump. The keeper throws a missed ball
// on to the bowler. Visual only, until the next ball.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

enum class Trophy { ball, stump };
// When a ball lands in a figure's hands. `close`: to the camera.
void play_catch_effect(Vector3 position, bool close = false);
void hold_up(Trophy trophy, const Ref<Node>& hand);
struct Throw {  // of the object that is held up
  Ref<Node> target_hand;
  double start_time = 0, end_time = 0;  // game time
  float arc_height = 0;                 // height of the arc above the straight line
};
void throw_trophy(const Throw& toss);

class Trophies : public Component {
 public:
  static Ref<Trophies>& instance;

  Ref<Node> ball, stump;
  std::vector<Ref<ParticleSystem>> smack, close_smack;

  void show(const Ref<Node>& trophy, const Ref<Node>& hand);
  void start_throw(const Throw& toss) { throw_ = toss; }
  void hide_trophies();

  SCENE_CLASS(Trophies)

 protected:
  void created() override {
    instance = this;
    ball->posed_by = stump->posed_by = this;
  }
  void enabled() override;
  void pose_nodes() override;

 private:
  Ref<Node> shown_, hand_;
  Throw throw_;
  Vector3 throw_start_;
};

}  // namespace game
