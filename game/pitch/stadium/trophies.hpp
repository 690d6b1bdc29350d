// What the hero of a wicket holds up, to show how it fell: the caught ball or a stump. The keeper throws a missed ball
// on to the bowler. Visual only, until the next ball.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

enum class Trophy { ball, stump };
void smack(Vector3 place, bool close = false);  // when a ball lands in a figure's hands; `close`: to the camera
void hold_up(Trophy what, const Ref<Node>& hand);
struct Throw {  // of the object that is held up
  Ref<Node> to;
  double leaves = 0, arrives = 0;  // game time
  float high = 0;                  // height of the arc above the straight line
};
void throw_on(const Throw& it);

class Trophies : public Component {
 public:
  static Ref<Trophies>& instance;

  Ref<Node> ball, stump;
  std::vector<Ref<ParticleSystem>> smack, close_smack;

  void show(const Ref<Node>& trophy, const Ref<Node>& hand);
  void throw_on(const Throw& it) { throw_ = it; }
  void put_away();

  SCENE_CLASS(Trophies)

 protected:
  void created() override { instance = this, ball->posed_by = stump->posed_by = this; }
  void enabled() override;
  void pose_nodes() override;

 private:
  Ref<Node> shown_, hand_;
  Throw throw_;
  Vector3 left_from_;
};

}  // namespace game
