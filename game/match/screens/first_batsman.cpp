#include "game/match/screens/first_batsman.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/tween/tween.hpp"
#include "game/core/people/character_mesh_handler.hpp"

namespace game {

SCENE_FIELDS(FirstBatsman)

namespace {
constexpr Vector3 below{0, -700, 0};
constexpr float apart = 40;  // metres between two stages
}  // namespace

void FirstBatsman::created() { node().get<Picture>()->color.a = 0; }

void FirstBatsman::stay_unknown() {
  const auto picture = node().get<Picture>();
  picture->color = {0.04f, 0.01f, 0.02f, picture->color.a};
}

void FirstBatsman::come(int character, int jersey, int shoes, bool at_once) {
  const bool known_now = bool(stage_);
  leave();
  stage_ = make("templates/opening_stage");
  stage_->position(below + Vector3{node().local.position.x < 0 ? -apart : apart, 0, 0});
  const Ref<Node> man = stage_->find("Batsman");
  dress_finely(man->find("Figure"), character, jersey, shoes);
  man->find("Figure")->get<Animator>()->use("opening");
  man->find("Bat")->get<Animator>()->use("opening_bat");
  man->find("Thrown")->get<Animator>()->use("opening_ball");
  const auto eye = stage_->find("Eye")->get<Camera>();
  eye->target = camera_texture(800, 1000);
  const auto picture = node().get<Picture>();
  picture->texture = eye->target;
  picture->color = {1, 1, 1, known_now ? 1.f : 0.f};
  if (known_now) punch_scale(Ref<Node>(&node()), {0.08f, 0.08f, 0}, 0.4, 3);
  else fade_to(picture, 1, at_once ? 0 : 0.3);
}

void FirstBatsman::act(bool bats) {
  if (!stage_) return;
  for (auto& part : stage_->get_all<Animator>()) part->trigger(bats ? "bats" : "bowls");
}

// The show lets game time run faster; he doesn't hurry.
void FirstBatsman::update() {
  if (!stage_ || time_scale() <= 0) return;
  for (auto& part : stage_->get_all<Animator>()) part->speed = float(1 / time_scale());
}

void FirstBatsman::leave() {
  if (stage_) stage_->destroy();
  stage_ = {};
  const auto picture = node().get<Picture>();
  picture->color.a = 0;
  picture->texture = {};
}

}  // namespace game
