// The scene behind the dashboard: the player's arena, and in front of it the first batsman in the chosen kit. Both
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
  Ref<Node> figure;                // has a "Body" as in templates/batter_body
  float below = 560, above = 506;  // units covered by the interface at the bottom and top of the canvas
  Ref<Rect> podium;                // if shown, the figure stands on it
  float ground = 0.22f;            // height of the figure's feet in the vista, as a fraction from the bottom

  void show_arena(int arena);
  void update_figure();
  void cheer();  // as soon as the current gesture allows
  bool is_cheering() const;
  void play_drive();              // starts at once
  void freeze(bool frozen);       // freezes the figure
  Vector3 contact_point() const;  // contact point of the stroke, on the canvas

  SCENE_CLASS(DashboardStage)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void late_update() override;

 private:
  void trigger(const std::string& gesture);
  Routine play_gestures();
  void set_face(Face face);
  int arena_ = 0;
  bool cheer_requested_ = false;
  int character_ = 0;
  Face face_ = Face::neutral;
};

}  // namespace game
