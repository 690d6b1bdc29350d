#include "game/core/people/close_up_stage.hpp"

#include <algorithm>

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/touch.hpp"
#include "game/core/people/character_mesh_handler.hpp"

namespace game {

static std::vector<Ref<Camera>>& stage_cameras = initially();

Ref<Node> create_figure_stage(const Ref<Picture>& picture, Vector3 position, const StageOutfit& outfit,
                              float resolution_scale) {
  const auto stage = instantiate("templates/opening_stage");
  stage->position(position);
  const Ref<Node> batsman = stage->find("Batsman"), figure = batsman->find("Figure");
  dress_for_close_up(figure, outfit.character, outfit.jersey, outfit.shoes);
  figure->get<Animator>()->use_machine("opening");
  batsman->find("Bat")->get<Animator>()->use_machine("opening_bat");
  batsman->find("Thrown")->get<Animator>()->use_machine("opening_ball");
  resize_stage_picture(picture, stage, resolution_scale);
  picture->color = {1, 1, 1, 0};
  std::erase_if(stage_cameras, [](auto& camera) { return !camera; });
  stage_cameras.push_back(stage->find("Eye")->get<Camera>());
  return stage;
}
bool is_any_stage_visible() {
  return std::ranges::any_of(stage_cameras, [](auto& camera) { return camera && camera->is_enabled(); });
}
void resize_stage_picture(const Ref<Picture>& picture, const Ref<Node>& stage, float resolution_scale) {
  // A higher resolution than a small screen needs, for smooth edges.
  const Vector2 size = picture->rect().size() * resolution_scale * std::min(1.f, 1.3f * canvas_scale());
  stage->find("Eye")->get<Camera>()->target = picture->texture = camera_texture(int(size.x), int(size.y));
}

void set_batting_gear(bool batting, const Ref<Node>& stage) {
  const Ref<Node> batsman = stage->find("Batsman");
  batsman->find("Bat")->activate(batting);
  for (const char* part : {"Gloves", "Pads"}) batsman->find("Figure")->find(part)->activate(batting);
  batsman->find("Figure/Hands")->activate(!batting);
}

void set_stage_face(const Ref<Node>& stage, int character, Face face) {
  stage->find("Batsman/Figure/Head")->get<SkinnedMesh>()->own_material().texture = face_texture(character, face);
}

void play_on_stage(const Ref<Node>& stage, const std::string& action, bool at_once) {
  for (auto& part : stage->get_all<Animator>()) at_once ? part->play(action) : part->trigger(action);
}

Ref<Node> add_stumps(const Ref<Node>& stage, Vector3 position) {
  const auto stumps = instantiate("templates/wicket", stage);
  stumps->name = "Wicket";
  stumps->local.position = position;
  stumps->activate(false);
  return stumps;
}

void scatter_stumps(const Ref<Node>& stumps, double seconds) {
  for (std::size_t i = 0; i < stumps->child_count(); ++i) {  // stumps and bails, each in its own direction
    const Ref<Node> part = stumps->child(i);
    const float side = part->local.position.x * 5;
    move_along(part, {part->local.position + Vector3{side / 2, 0.7f, 0.3f}, Vector3{side, -1.2f, 0.6f}}, seconds,
               {.local = true})
        .ease(Ease::linear)
        .real_time();
    spin(part, {i % 2 ? 500.f : -420.f, 0, -side * 300}, seconds).ease(Ease::linear).real_time();
  }
}

}  // namespace game
