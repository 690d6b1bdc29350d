// The place behind the dashboard: the player's arena, and before it his first batsman in the jersey that he wears. Both
// belong to the dashboard's panel and slide away with it.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/people/character_mesh_handler.hpp"

namespace game {

class DashboardStage : public Component {
 public:
  static Ref<DashboardStage>& instance;
  Ref<Picture> vista, shadow;
  Ref<Camera> camera;
  Ref<Node> figure;                // with "Body" as templates/batter_body has it
  float below = 560, above = 506;  // units that the interface takes at the foot and at the head of the canvas
  Ref<Rect> podium;                // stands on it if it is there
  float ground = 0.22f;            // where in the vista he stands, from its foot

  void show_arena(int arena);
  void dress();
  void cheer();                    // a leap for joy, as soon as he can
  bool cheers() const;             // now
  void drive();                    // at once
  void hold(bool on);              // his movement
  Vector3 meets_the_ball() const;  // on the canvas

  SCENE_CLASS(DashboardStage)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void late_update() override;

 private:
  void act(const std::string& what);
  Routine passes_the_time();
  void look(Face face);
  int arena_ = 0;
  bool glad_ = false;
  int man_ = 0;
  Face face_ = Face::usual;
};

}  // namespace game
