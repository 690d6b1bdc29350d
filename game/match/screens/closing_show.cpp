#include "game/match/screens/closing_show.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/generic_team.hpp"
#include "game/pitch/clips/pose.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/earned_runs.hpp"

namespace game {

Ref<ClosingShow>& ClosingShow::instance = initially();

SCENE_FIELDS(ClosingShow, men, camera)

namespace {
constexpr float flight = 2.2f;  // seconds
constexpr double never = 1e9;
constexpr float between_discs = 1.25f;  // of the inner ring: none lies below the hero

struct Stand {
  Vector3 at;
  float yaw;
};
// The hero, the two who carry him, and those behind them: the clips of the first three are made for one place.
constexpr Stand glad[]{{{}, 0},
                       {{}, 0},
                       {{}, 0},
                       {{-1.25f, 0, -1.1f}, 8},
                       {{1.25f, 0, -1.1f}, -8},
                       {{-2.1f, 0, -2.2f}, 12},
                       {{2.1f, 0, -2.2f}, -12}};
constexpr Stand beaten[]{{{}, 0}, {{}, 0}, {{-1.0f, 0, -1.0f}, 10}, {{.25f, 0, -1.5f}, 0}, {{1.35f, 0, -1.7f}, -10}};
Ref<Camera> match_camera() { return CutSceneCameraController::instance->getMainCamera(); }
}  // namespace

void ClosingShow::created() {
  instance = this;
  camera->enable(false);
}

void ClosingShow::play(bool won) {
  won_ = won, begun_ = now().game, leaves_ = never;
  dress();
  men.front()->parent()->activate(true);
  men.front()->parent()->local.position = {won ? between_discs : 0, 0, 0};
  men.front()->find("Bat")->activate(won);
  const std::span<const Stand> stands = won ? std::span<const Stand>(glad) : beaten;
  for (std::size_t i = 0; i < men.size(); ++i) {
    Node& man = *men[i];
    man.activate(i < stands.size());
    if (!man.shown()) continue;
    man.local.position = stands[i].at;
    man.local_euler({0, stands[i].yaw, 0});
    const auto figure = man.get<Animator>();
    figure->clip("shows", find_clip((won ? "closing/feasts " : "closing/beaten ") + std::to_string(i)));
    figure->play("Shows");
    if (!won || i == 0) bare_his_head(man);
    if (!won) stop_smiling(man);
  }
  if (!won) start(smile_again());
  if (EarnedRuns::instance) EarnedRuns::instance->node().activate(false);  // a ball may still be on its way
  match_camera()->enable(false);
  camera->enable(true);
  update();
}

void ClosingShow::dress() {
  const auto looks = CharacterMeshHandler::instance;
  const auto& roster = PlayerRoster2::instance();
  std::vector<int> side = roster.teamConfiguration.tmChar;
  // In front are those whose faces tell most; but a victory's hero is the captain.
  std::stable_partition(side.begin() + (won_ && !side.empty()), side.end(),
                        [](int man) { return CharacterMeshSystem::asset().looks.at(man).open_face == 1; });
  const MaterialPtr fielding = material("fielding_kit"), kit = std::make_shared<Material>(*fielding);
  kit->texture = jersey_texture(roster.customizationSetting.GetSelectedJerseyId());
  for (std::size_t i = 0; looks && i < men.size() && i < side.size(); ++i) {
    for (auto& part : men[i]->get_all<SkinnedMesh>())
      if (part->material == fielding) part->material = kit;
    const Ref<Node> body = men[i]->find("Body"), heads = body->find("Heads");
    const int character = side[i];
    looks->UpdateCharacterApperance(heads, character);
    looks->UpdateCharacterHands(body, character);
    looks->UpdateCharacterShoes(heads, roster.customizationSetting.GetSelectedShoesId());
    for (int part : {0, 1, 2})  // the sun stands behind them
      heads->child(0)->child(part)->get<MeshRenderer>()->own_material().color = {1.3f, 1.25f, 1.25f};
  }
}

void ClosingShow::bare_his_head(Node& man) {
  man.find("Body/Guards")->activate(false);
  const Ref<Node> head = man.find("Body/Heads")->child(0);
  head->child(0)->activate(false);
  head->child(1)->activate(true);
}
void ClosingShow::stop_smiling(Node& man) {
  const auto face = man.find("Body/Heads")->child(0)->child(2)->get<MeshRenderer>();
  const std::string usual = face->material->texture->file;
  Material& own = face->own_material();
  own.texture = texture(usual + "+" + usual + "_beaten");
}

// The two who have helped each other.
Routine ClosingShow::smile_again() {
  co_await seconds(4.1);
  for (int i : {0, 1}) {
    const auto face = men[std::size_t(i)]->find("Body/Heads")->child(0)->child(2)->get<MeshRenderer>();
    Material& own = face->own_material();
    own.texture = texture(own.texture->file.substr(0, own.texture->file.find('+')));
  }
}

void ClosingShow::fly_off() { leaves_ = now().game; }

Placement ClosingShow::beside_them(float seconds) const {
  const float come = 1 - std::exp(-seconds / 3), yaw = 15 * sine(seconds * (won_ ? 22.f : 13.f) - 60);
  const float slim = std::max(1.f, 0.5625f / camera->aspect());  // a tall phone sees less to the sides
  const float far = slim * (won_ ? 7.3f - .9f * come : 5.2f - 1.2f * come);
  const Vector3 middle{won_ ? between_discs : 0, won_ ? 1.8f : 1.35f, 0};
  const Vector3 at{middle.x - far * sine(yaw), 1.35f, middle.z - far * cosine(yaw)};
  return {at, Quaternion::looking(middle - at), {1, 1, 1}};
}

void ClosingShow::update() {
  if (!camera->enabled_now()) return;
  const Ref<Camera> above = match_camera();
  const float gone = clips::smooth(float(now().game - leaves_) / flight);
  const Placement here = beside_them(float(now().game - begun_));
  Node& shown = camera->node();
  shown.position(lerp(node().position() + here.position, above->node().position(), gone));
  shown.rotation(slerp(here.rotation, above->node().rotation(), gone));
  camera->fov = usual_fov + (above->fov - usual_fov) * gone;
  if (gone < 1) return;
  camera->enable(false);
  above->enable(true);
}

}  // namespace game
