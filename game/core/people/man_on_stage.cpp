#include "game/core/people/man_on_stage.hpp"

#include <algorithm>

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/touch.hpp"
#include "game/core/people/character_mesh_handler.hpp"

namespace game {

static std::vector<Ref<Camera>>& eyes = initially();

Ref<Node> bring_on_stage(const Ref<Picture>& picture, Vector3 at, const Worn& worn, float fineness) {
  const auto stage = make("templates/opening_stage");
  stage->position(at);
  const Ref<Node> man = stage->find("Batsman"), figure = man->find("Figure");
  dress_finely(figure, worn.character, worn.jersey, worn.shoes);
  figure->get<Animator>()->use("opening");
  man->find("Bat")->get<Animator>()->use("opening_bat");
  man->find("Thrown")->get<Animator>()->use("opening_ball");
  give_size(picture, stage, fineness);
  picture->color = {1, 1, 1, 0};
  std::erase_if(eyes, [](auto& eye) { return !eye; });
  eyes.push_back(stage->find("Eye")->get<Camera>());
  return stage;
}
bool somebody_on_stage() {
  return std::ranges::any_of(eyes, [](auto& eye) { return eye && eye->enabled_now(); });
}
void give_size(const Ref<Picture>& picture, const Ref<Node>& stage, float fineness) {
  // A higher resolution than a small screen needs, for smooth edges.
  const Vector2 size = picture->rect().size() * fineness * std::min(1.f, 1.3f * canvas_scale());
  stage->find("Eye")->get<Camera>()->target = picture->texture = camera_texture(int(size.x), int(size.y));
}

void wear_for(bool batting, const Ref<Node>& stage) {
  const Ref<Node> man = stage->find("Batsman");
  man->find("Bat")->activate(batting);
  for (const char* part : {"Gloves", "Pads"}) man->find("Figure")->find(part)->activate(batting);
  man->find("Figure/Hands")->activate(!batting);
}

void face_on_stage(const Ref<Node>& stage, int character, Face face) {
  stage->find("Batsman/Figure/Head")->get<SkinnedMesh>()->own_material().texture = face_of(character, face);
}

void act_on(const Ref<Node>& stage, const std::string& what, bool at_once) {
  for (auto& part : stage->get_all<Animator>()) at_once ? part->play(what) : part->trigger(what);
}

Ref<Node> put_stumps(const Ref<Node>& stage, Vector3 at) {
  const auto stumps = make("templates/wicket", stage);
  stumps->name = "Wicket", stumps->local.position = at;
  stumps->activate(false);
  return stumps;
}

void scatter(const Ref<Node>& stumps, double seconds) {
  for (std::size_t i = 0; i < stumps->child_count(); ++i) {  // stumps and bails, each in its own direction
    const Ref<Node> one = stumps->child(i);
    const float side = one->local.position.x * 5;
    move_along(one, {one->local.position + Vector3{side / 2, 0.7f, 0.3f}, Vector3{side, -1.2f, 0.6f}}, seconds,
               {.local = true})
        .ease(Ease::linear)
        .real_time();
    spin(one, {i % 2 ? 500.f : -420.f, 0, -side * 300}, seconds).ease(Ease::linear).real_time();
  }
}

}  // namespace game
