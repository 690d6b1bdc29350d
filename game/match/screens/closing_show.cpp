#include "game/match/screens/closing_show.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/ahead.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/touch.hpp"
#include "engine/ui/views.hpp"
#include "game/club/money/fee_back.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/graphics.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/generic_team.hpp"
#include "game/pitch/clips/kit.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/earned_runs.hpp"
#include "game/pitch/stadium/faces.hpp"
#include "game/pitch/stadium/match_light.hpp"

namespace game {

Ref<ClosingShow>& ClosingShow::instance = initially();

SCENE_FIELDS(ClosingShow, men, camera, confetti)

namespace {
constexpr float makes_room = 1.2f;  // seconds
constexpr double never = 1e9;
constexpr double last_moment = .6;  // seconds before the players make room for the card
constexpr float word_lands = .6f;
constexpr float between_discs = 1.25f;  // metres to the side, so that no disc of the inner ring lies below the hero

struct Stand {
  Vector3 at;
  float yaw;
};
// The hero, the two who carry the hero, and those behind them. The clips of the first three share one origin.
constexpr Stand glad[]{{{}, 0},
                       {{}, 0},
                       {{}, 0},
                       {{-1.15f, 0, -.85f}, 10},
                       {{1.15f, 0, -.85f}, -10},
                       {{-1.6f, 0, -1.9f}, 12},
                       {{1.6f, 0, -2.0f}, -12}};
constexpr Stand together[5]{};  // all their clips share one origin
Ref<Camera> match_camera() { return CutSceneCameraController::instance->getMainCamera(); }

int worth(int man) {
  constexpr int runs_for_a_wicket = 10;
  const auto& figures = PlayerRoster2::instance().characterStats;
  if (std::size_t(man) >= figures.size()) return 0;
  return figures[std::size_t(man)].pBattingStats.runs +
         runs_for_a_wicket * figures[std::size_t(man)].pBowlingStats.wickets;
}
}  // namespace

void ClosingShow::created() {
  instance = this;
  camera->enable(false);
  half_height_ = sine(camera->fov / 2) / cosine(camera->fov / 2);
}
void ClosingShow::enabled() { MatchCalls::celebration.while_enabled({this, &ClosingShow::get_ready}); }

void ClosingShow::play(bool won) {
  const bool bats = the_match().player_bats();
  won_ = won, carried_ = won && bats, begun_ = now().game, leaves_ = never;
  const bool topples = won && !carried_ && random_to_see(2) == 0;  // the last player falls from the top of the pile
  cast_ = cast();
  dress();
  Node& side = *men.front()->parent();
  side.activate(true);
  side.local.position = {between_discs, 0, 0};
  const bool left_handed = won && !cast_.empty() && !CharacterSystem4_Data::IsCharacterRightHanded(cast_.front());
  side.local.scale = {left_handed ? -1.f : 1.f, 1, 1};
  const Ref<Node> in_hand = men.front()->find("Bat");
  in_hand->activate(carried_ || !won);
  in_hand->find("Bat/Wood")->activate(bats);
  in_hand->find("Bat/Ball")->activate(!bats);
  men.front()->find("Seat")->activate(!won);
  const std::string hero = won ? carried_ ? "feasts 0" : "slides 0" : bats ? "beaten 0" : "beaten 4";
  in_hand->get<Animator>()->clip("shows", find_clip("closing bat/" + (won ? "feasts 0" : hero)));
  men.front()->find("Pads")->activate(bats);
  using Stands = std::span<const Stand>;
  const Stands stands = carried_ ? Stands(glad) : Stands(together).first(won ? 5 : 4);
  for (std::size_t i = 0; i < men.size(); ++i) {
    Node& man = *men[i];
    man.activate(i < stands.size());
    if (!man.shown()) continue;
    man.local.position = stands[i].at;
    man.local_euler({0, stands[i].yaw, 0});
    const auto figure = man.get<Animator>();
    const char* does = !won ? "beaten " : carried_ ? "feasts " : "slides ";
    figure->clip("shows", find_clip("closing/" + (i ? does + std::to_string(i == 4 && topples ? 5 : i) : hero)));
    figure->play("Shows");
    if (!won || i < 3) bare_his_head(int(i));
    look(int(i), !won ? Face::beaten : i > 4 ? Face::roars : Face::laughs);
  }
  start(won ? feast() : take_heart());
  start(go_on());
  if (EarnedRuns::instance) EarnedRuns::instance->node().activate(false);  // a ball may still be in play
  match_camera()->enable(false);
  camera->enable(true);
  if (const auto sun = Palvenor::DevarurAduLightingController::instance)
    sun->node().euler({36, -28, 0});  // lights their faces
  update();
}

// ---- cast and appearance

std::vector<int> ClosingShow::cast() const {
  std::vector<int> side = PlayerRoster2::instance().teamConfiguration.tmChar;
  if (side.empty()) return side;
  const auto best = std::ranges::max_element(side, {}, worth);  // if nobody scored or took a wicket: the first
  std::rotate(side.begin(), best, best + 1);
  // Players whose faces are visible stand in front.
  std::stable_partition(side.begin() + 1, side.end(),
                        [](int man) { return CharacterMeshSystem::asset().looks.at(man).open_face == 1; });
  return side;
}

void ClosingShow::get_ready(bool won) {
  if (!reads_ahead) return;
  const auto side = cast();
  for (std::size_t i = 0; i < std::min(men.size(), side.size()); ++i) {
    for (Face face : {Face::beaten, Face::firm})
      if (!won) read_soon(face_of(side[i], face));
    if (won && (i == 0 || i > 4)) read_soon(face_of(side[i], Face::roars));
    if (won && i < 5) read_soon(face_of(side[i], Face::laughs));
  }
}

void ClosingShow::dress() {
  constexpr Color lit{1.08f, 1.08f, 1.08f, 1};
  const auto looks = CharacterMeshHandler::instance;
  const auto& roster = PlayerRoster2::instance();
  const MaterialPtr fielding = material("fielding_kit"), kit = std::make_shared<Material>(*fielding);
  kit->texture = jersey_texture(roster.customizationSetting.GetSelectedJerseyId());
  kit->color = lit;
  for (std::size_t i = 0; looks && i < men.size() && i < cast_.size(); ++i) {
    for (auto& part : men[i]->get_all<MeshRenderer>())
      if (part->material == fielding) part->material = kit;
    const Ref<Node> body = men[i]->find("Body"), heads = body->find("Heads");
    const int character = cast_[i];
    looks->UpdateCharacterApperance(heads, character);
    looks->UpdateCharacterHands(body, character);
    looks->UpdateCharacterShoes(heads, roster.customizationSetting.GetSelectedShoesId());
    for (int part : {0, 1, 2}) heads->child(0)->child(part)->get<MeshRenderer>()->own_material().color = lit;
  }
}

void ClosingShow::bare_his_head(int man) {
  men[std::size_t(man)]->find("Body/Guards")->activate(false);
  const Ref<Node> head = men[std::size_t(man)]->find("Body/Heads")->child(0);
  head->child(0)->activate(false);
  head->child(1)->activate(true);
}

void ClosingShow::look(int man, Face face) {
  if (std::size_t(man) >= cast_.size()) return;
  show_face(men[std::size_t(man)]->find("Body/Heads"), cast_[std::size_t(man)], face);
}

Routine ClosingShow::feast() {  // times match clips/closing.cpp
  const auto burst = [this](std::size_t which) {
    if (visual_effects() && which < confetti.size()) confetti[which]->play();
  };
  co_await seconds(1.9);
  burst(0);
  co_await seconds(0.76);
  burst(1);
  co_await seconds(0.7);
  if (carried_) look(0, Face::roars);
  co_await seconds(0.5);
  look(0, Face::laughs);
  burst(0), burst(1);
  co_await seconds(1.45);
  burst(0), burst(1);
}

Routine ClosingShow::take_heart() {  // times match clips/closing.cpp
  co_await seconds(1.9);
  look(0, Face::firm);
  for (int friends : {1, 2, 3}) {
    co_await seconds(0.25);
    look(friends, Face::firm);
  }
}

Routine ClosingShow::go_on() {
  constexpr float length = 13.2f;
  const float every =
      won_ ? 5.88f : 6.6f;  // won: the length of three leaps, or of seven times two beats; lost: half of the clip
  const float again = won_ ? 7.1f : 6.6f;
  co_await seconds(again + every);
  for (;; co_await seconds(every))
    for (auto& man : men)
      for (auto& moves : man->get_all<Animator>()) moves->play("Shows", again / length);
}

// ---- the camera

void ClosingShow::fly_off(Ref<Rect> card) {
  leaves_ = now().game + last_moment;
  card_ = card, card_ends_ = card->at().y + card->size().y;
}

void ClosingShow::stand_on(Ref<Rect> card) {
  fly_off(card);
  leaves_ = now().game - makes_room;
  update();
}

Placement ClosingShow::round_the_hero(float seconds) const {
  // `from`: the camera's angle around the hero in degrees, its height and its distance. `to`: the point it looks at.
  static const clips::Track from{{0, {12, .8f, 2.4f}},      {.62f, {9, .7f, 3.1f}},   {1.3f, {2, .75f, 3.6f}},
                                 {2.1f, {-12, .85f, 4.6f}}, {3.2f, {-20, .9f, 4.7f}}, {4, {-4, .9f, 4.5f}},
                                 {5.5f, {10, .95f, 4.5f}}};
  static const clips::Track to{
      {0, {0, .85f, 0}}, {.62f, {0, 1.75f, 0}}, {1.3f, {0, 1.6f, 0}}, {2.1f, {0, 1.75f, 0}}, {5.5f, {0, 1.8f, 0}}};
  return circling(from.at(seconds), to.at(seconds));
}

Placement ClosingShow::before_the_slide(float seconds) const {  // times match clips/closing.cpp
  static const clips::Track from{{0, {-8, .7f, 3.2f}},    {.7f, {-6, .5f, 3.2f}}, {1.5f, {4, .6f, 2.9f}},
                                 {2.4f, {12, .9f, 3.9f}}, {3.4f, {8, 1, 5.4f}},   {4, {2, 1, 6.6f}},
                                 {5.4f, {-8, 1, 6.6f}}};
  static const clips::Track to{{0, {0, 1.1f, 3.2f}}, {.7f, {0, 1.05f, 1.6f}}, {1.5f, {0, 1.15f, .2f}},
                               {2.4f, {0, .9f, 0}},  {3.4f, {0, 1.1f, 0}},    {4, {0, 1.36f, 0}}};
  return circling(from.at(seconds), to.at(seconds));
}

Placement ClosingShow::circling(const Vector3& from, Vector3 middle) const {
  middle.x += between_discs;
  if (const float hit = float(now().game - begun_) - word_lands; won_ && hit > 0)
    middle.y += .06f * std::exp(hit * -7) * sine(hit * 2600);
  const float slim = std::max(1.f, lerp(1.f, canvas_size().y / 1920, 0.6f));
  const float far = from.z * (!won_ ? 1 : carried_ ? slim : 1.12f * slim);  // spread arms need more width
  const Vector3 eye{middle.x - far * sine(from.x), from.y, middle.z - far * cosine(from.x)};
  return {eye, Quaternion::looking(middle - eye), {1, 1, 1}};
}

// More room above the card makes the players larger. The field of view changes, not the distance: the rope is behind
// the camera.
static constexpr float from_afar = 10.7f;
float ClosingShow::wider_above_the_card() const {
  constexpr float leap = 3.6f, pile = 3.5f, stand = 2.4f;  // metres up to the highest hand
  constexpr float largest = 0.62f, smallest = 3;
  constexpr float hand = 0.2f;  // metres that a notch may hide
  const float high = carried_ ? leap : won_ ? pile : stand, seen = 2 * from_afar * half_height_;
  const auto wide = [&](float metres, float room) { return metres / seen * 1920 / std::max(room, 1.f); };
  const float room = canvas_size().y - card_ends_, below_notch = room - std::max(offer_covers_, notch());
  return std::clamp(std::max(wide(high, room - offer_covers_), wide(high - hand, below_notch)), largest, smallest);
}

// The players stand on the card's upper edge. The picture is shifted, because a camera that looks down would distort
// them.
float ClosingShow::up_to_the_card() const {
  // Distance in front of the hero; the lowest player of the pile needs more.
  const float in_front = carried_ || !won_ ? 12 : 40;
  return (card_ends_ + in_front - canvas_size().y / 2) / 1920;
}
Placement ClosingShow::above_the_card(float seconds) const {
  constexpr float eye_level = 1.4f;
  // The stand behind the players is hardly wider than the widest picture.
  const float yaw = 6 / std::max(1.f, wider_above_the_card()) * sine(seconds * 24);
  const Vector3 feet{between_discs, 0, 0},
      eye = feet + Vector3{-from_afar * sine(yaw), eye_level, -from_afar * cosine(yaw)};
  return {eye, Quaternion::looking(feet - eye), {1, 1, 1}};
}

Placement ClosingShow::before_the_beaten(float seconds) const {
  static const clips::Track from{
      {0, {10, 1.0f, 3.5f}}, {1.3f, {6, 1.1f, 4.3f}}, {2.6f, {-3, 1.15f, 4.8f}}, {5.4f, {-6, 1.15f, 4.7f}}};
  static const clips::Track to{
      {0, {0, .95f, 0}}, {1.3f, {.12f, 1.05f, 0}}, {2.6f, {.04f, 1.1f, 0}}, {5.4f, {0, 1.1f, 0}}};
  return circling(from.at(seconds), to.at(seconds));
}

void ClosingShow::update() {
  if (!camera->enabled_now()) return;
  const float since = float(now().game - begun_), left = float(now().game - leaves_);
  const float soon = std::min(1.f, 5 * float(now().delta));
  if (card_) card_ends_ = lerp(card_ends_, card_->at().y + card_->size().y, soon);
  const auto asked = pop_up("RatingPopup");
  const float covers = asked ? rect_of(asked->find("Panel"))->size().y + 18 + notch() : RevertElixir_C::covers();
  offer_covers_ = lerp(offer_covers_, covers, soon);
  Node& shown = camera->node();
  const auto see = [&](const Placement& here, const Placement& there, float part) {
    shown.position(lerp(here.position, there.position, part));
    shown.rotation(slerp(here.rotation, there.rotation, part));
  };
  const Vector3 at = node().position();
  const float above_card = clips::smooth(left / makes_room);
  camera->fov = 2 * arc_tangent(half_height_ * lerp(1.f, wider_above_the_card(), above_card), 1);
  camera->shift = up_to_the_card() * above_card;
  const auto placed = [&](Placement p) { return p.position += at, p; };
  see(placed(!won_      ? before_the_beaten(since)
             : carried_ ? round_the_hero(since)
                        : before_the_slide(since)),
      placed(above_the_card(since)), above_card);
}

}  // namespace game
