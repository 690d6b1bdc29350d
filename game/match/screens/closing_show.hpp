// The player's side below the banner that closes a match: it carries its captain, or helps one another up. The match's
// own men are gone by then. Only for the eye.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/camera.hpp"

namespace game {

class ClosingShow : public Component {
 public:
  static Ref<ClosingShow>& instance;

  std::vector<Ref<Node>> men;  // from those in front to those behind them
  Ref<Camera> camera;          // goes slowly round them

  void play(bool won);
  void fly_off();  // up to the match camera, which goes round the ground

  SCENE_CLASS(ClosingShow)

 protected:
  void created() override;
  void update() override;

 private:
  void dress();
  Routine smile_again();
  static void bare_his_head(Node& man);
  static void stop_smiling(Node& man);
  Placement beside_them(float seconds) const;
  static constexpr float usual_fov = 46;

  double begun_ = 0, leaves_ = 0;
  bool won_ = false;
};

}  // namespace game
