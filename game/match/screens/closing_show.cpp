#include "game/match/screens/closing_show.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/render/preload.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/touch.hpp"
#include "engine/ui/views.hpp"
#include "game/club/money/fee_refund.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/graphics.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/generic_team.hpp"
#include "game/pitch/clips/kit.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/earned_runs.hpp"
#include "game/pitch/stadium/faces.hpp"
#include "game/pitch/stadium/match_light.hpp"

namespace game {

Ref<ClosingShow>& ClosingShow::instance = initially();

SCENE_FIELDS(ClosingShow, men, camera, confetti)

namespace {
constexpr float camera_move_seconds = 1.2f;
constexpr double never = 1e9;
constexpr double leave_delay_seconds = .6;  // seconds before the players make room for the card
constexpr float banner_impact_seconds = .6f;
constexpr float side_offset = 1.25f;  // metres to the side, so that no disc of the inner ring lies below the hero

struct Stand {
  Vector3 at;
  float yaw;
};
// The hero, the two who carry the hero, and those behind them. The clips of the first three share one origin.
constexpr Stand carrying_stands[]{{{}, 0},
                                  {{}, 0},
                                  {{}, 0},
                                  {{-1.15f, 0, -.85f}, 10},
                                  {{1.15f, 0, -.85f}, -10},
                                  {{-1.6f, 0, -1.9f}, 12},
                                  {{1.6f, 0, -2.0f}, -12}};
constexpr Stand shared_stands[5]{};  // all their clips share one origin

Ref<Camera> match_camera() { return CutSceneCameraController::instance->getMainCamera(); }

int performance_of(int character) {
  constexpr int runs_for_a_wicket = 10;
  const auto& statistics = PlayerRoster2::instance().characterStats;
  if (std::size_t(character) >= statistics.size()) return 0;
  return statistics[std::size_t(character)].pBattingStats.runs +
         runs_for_a_wicket * statistics[std::size_t(character)].pBowlingStats.wickets;
}
}  // namespace

struct ClosingShow::Show {
  bool is_victory;
  std::string clips;  // in the bank "closing", followed by a number for each player
  std::span<const Stand> stands;
  float restart_second, repeat_seconds;  // this part of the clips is repeated until the player leaves
  clips::Track eye;                      // the camera's angle around the hero in degrees, its height and its distance
  clips::Track target;                   // the point it looks at
  float highest_hand;                    // metres
  float distance_in_front = 12;          // between the hero's feet and the card
  float distance_factor = 1;             // of the camera
};

// Times match clips/closing.cpp.
const ClosingShow::Show& ClosingShow::show_for(bool won, bool is_batting) {
  static const Show hero_carried{
      .is_victory = true,
      .clips = "feasts ",
      .stands = carrying_stands,
      .restart_second = 7.1f,
      .repeat_seconds = 5.88f,  // seven times two beats
      .eye{{0, {12, .8f, 2.4f}},
           {.62f, {9, .7f, 3.1f}},
           {1.3f, {2, .75f, 3.6f}},
           {2.1f, {-12, .85f, 4.6f}},
           {3.2f, {-20, .9f, 4.7f}},
           {4, {-4, .9f, 4.5f}},
           {5.5f, {10, .95f, 4.5f}}},
      .target{
          {0, {0, .85f, 0}}, {.62f, {0, 1.75f, 0}}, {1.3f, {0, 1.6f, 0}}, {2.1f, {0, 1.75f, 0}}, {5.5f, {0, 1.8f, 0}}},
      .highest_hand = 3.6f,
  };
  static const Show pile{
      .is_victory = true,
      .clips = "slides ",
      .stands = shared_stands,
      .restart_second = 7.1f,
      .repeat_seconds = 5.88f,  // three leaps
      .eye{{0, {-8, .7f, 3.2f}},
           {.7f, {-6, .5f, 3.2f}},
           {1.5f, {4, .6f, 2.9f}},
           {2.4f, {12, .9f, 3.9f}},
           {3.4f, {8, 1, 5.4f}},
           {4, {2, 1, 6.6f}},
           {5.4f, {-8, 1, 6.6f}}},
      .target{{0, {0, 1.1f, 3.2f}},
              {.7f, {0, 1.05f, 1.6f}},
              {1.5f, {0, 1.15f, .2f}},
              {2.4f, {0, .9f, 0}},
              {3.4f, {0, 1.1f, 0}},
              {4, {0, 1.36f, 0}}},
      .highest_hand = 3.5f,
      .distance_in_front = 40,   // the lowest player lies in front of the hero
      .distance_factor = 1.12f,  // spread arms need more width
  };
  static const Show comfort{
      .is_victory = false,
      .clips = "beaten ",
      .stands = std::span(shared_stands).first(4),
      .restart_second = 6.6f,
      .repeat_seconds = 6.6f,  // half of the clip
      .eye{{0, {10, 1.0f, 3.5f}}, {1.3f, {6, 1.1f, 4.3f}}, {2.6f, {-3, 1.15f, 4.8f}}, {5.4f, {-6, 1.15f, 4.7f}}},
      .target{{0, {0, .95f, 0}}, {1.3f, {.12f, 1.05f, 0}}, {2.6f, {.04f, 1.1f, 0}}, {5.4f, {0, 1.1f, 0}}},
      .highest_hand = 2.4f,
  };
  return !won ? comfort : is_batting ? hero_carried : pile;
}

void ClosingShow::created() {
  instance = this;
  camera->enable(false);
  half_height_ = sine(camera->fov / 2) / cosine(camera->fov / 2);
}
void ClosingShow::enabled() { MatchEvents::celebration_started.while_enabled({this, &ClosingShow::preload_faces}); }

void ClosingShow::play(bool won) {
  const bool is_batting = the_match().player_bats();
  const bool is_hero_carried = won && is_batting, is_pile = won && !is_batting;
  show_ = &show_for(won, is_batting);
  started_at_ = now().game;
  leaves_at_ = never;
  const bool is_toppling = is_pile && random_cosmetic(2) == 0;  // the last player falls from the top
  cast_ = cast();
  dress();
  Node& side = *men.front()->parent();
  side.activate(true);
  side.local.position = {side_offset, 0, 0};
  const bool left_handed = won && !cast_.empty() && !CharacterSystem4_Data::IsCharacterRightHanded(cast_.front());
  side.local.scale = {left_handed ? -1.f : 1.f, 1, 1};
  const Ref<Node> held_props = men.front()->find("Bat");
  held_props->activate(!is_pile);
  held_props->find("Bat/Wood")->activate(is_batting);
  held_props->find("Bat/Ball")->activate(!is_batting);
  men.front()->find("Seat")->activate(!won);
  const std::string hero_clip = show_->clips + (won || is_batting ? "0" : "4");
  held_props->get<Animator>()->clip("shows", find_clip("closing bat/" + (won ? "feasts 0" : hero_clip)));
  men.front()->find("Pads")->activate(is_batting);
  for (std::size_t i = 0; i < men.size(); ++i) {
    Node& player = *men[i];
    player.activate(i < show_->stands.size());
    if (!player.shown()) continue;
    player.local.position = show_->stands[i].at;
    player.local_euler({0, show_->stands[i].yaw, 0});
    const auto figure = player.get<Animator>();
    const std::size_t number = i == 4 && is_toppling ? 5 : i;
    figure->clip("shows", find_clip("closing/" + (i ? show_->clips + std::to_string(number) : hero_clip)));
    figure->play("Shows");
    if (!won || i < 3) remove_headgear(int(i));
    set_face(int(i), !won ? Face::beaten : i > 4 ? Face::roaring : Face::laughing);
  }
  start(won ? play_victory_effects(is_hero_carried) : show_comforting());
  start(repeat_clips());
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
  const auto best = std::ranges::max_element(side, {}, performance_of);  // if nobody scored or took a wicket: the first
  std::rotate(side.begin(), best, best + 1);
  // Players whose faces are visible stand in front.
  std::stable_partition(side.begin() + 1, side.end(),
                        [](int character) { return CharacterMeshSystem::asset().looks.at(character).open_face == 1; });
  return side;
}

void ClosingShow::preload_faces(bool won) {
  if (!preloads_pictures) return;
  const auto side = cast();
  for (std::size_t i = 0; i < std::min(men.size(), side.size()); ++i) {
    for (Face face : {Face::beaten, Face::firm})
      if (!won) preload_picture(face_texture(side[i], face));
    if (won && (i == 0 || i > 4)) preload_picture(face_texture(side[i], Face::roaring));
    if (won && i < 5) preload_picture(face_texture(side[i], Face::laughing));
  }
}

void ClosingShow::dress() {
  constexpr Color bright{1.08f, 1.08f, 1.08f, 1};
  const auto mesh_handler = CharacterMeshHandler::instance;
  const auto& roster = PlayerRoster2::instance();
  const MaterialPtr fielding = material("fielding_kit"), kit = std::make_shared<Material>(*fielding);
  kit->texture = jersey_texture(roster.customizationSetting.GetSelectedJerseyId());
  kit->color = bright;
  for (std::size_t i = 0; mesh_handler && i < men.size() && i < cast_.size(); ++i) {
    for (auto& part : men[i]->get_all<MeshRenderer>())
      if (part->material == fielding) part->material = kit;
    const Ref<Node> body = men[i]->find("Body"), heads = body->find("Heads");
    const int character = cast_[i];
    mesh_handler->UpdateCharacterApperance(heads, character);
    mesh_handler->UpdateCharacterHands(body, character);
    mesh_handler->UpdateCharacterShoes(heads, roster.customizationSetting.GetSelectedShoesId());
    for (int part : {0, 1, 2}) heads->child(0)->child(part)->get<MeshRenderer>()->own_material().color = bright;
  }
}

void ClosingShow::remove_headgear(int player) {
  men[std::size_t(player)]->find("Body/Guards")->activate(false);
  const Ref<Node> head = men[std::size_t(player)]->find("Body/Heads")->child(0);
  head->child(0)->activate(false);
  head->child(1)->activate(true);
}

void ClosingShow::set_face(int player, Face face) {
  if (std::size_t(player) >= cast_.size()) return;
  show_face(men[std::size_t(player)]->find("Body/Heads"), cast_[std::size_t(player)], face);
}

Routine ClosingShow::play_victory_effects(bool is_hero_carried) {  // times match clips/closing.cpp
  const auto burst = [this](std::size_t index) {
    if (has_visual_effects() && index < confetti.size()) confetti[index]->play();
  };
  co_await seconds(1.9);
  burst(0);
  co_await seconds(0.76);
  burst(1);
  co_await seconds(0.7);
  if (is_hero_carried) set_face(0, Face::roaring);
  co_await seconds(0.5);
  set_face(0, Face::laughing);
  burst(0);
  burst(1);
  co_await seconds(1.45);
  burst(0);
  burst(1);
}

Routine ClosingShow::show_comforting() {  // times match clips/closing.cpp
  co_await seconds(1.9);
  set_face(0, Face::firm);
  for (int teammate : {1, 2, 3}) {
    co_await seconds(0.25);
    set_face(teammate, Face::firm);
  }
}

Routine ClosingShow::repeat_clips() {
  constexpr float length = 13.2f;
  co_await seconds(show_->restart_second + show_->repeat_seconds);
  for (;; co_await seconds(show_->repeat_seconds))
    for (auto& player : men)
      for (auto& animator : player->get_all<Animator>()) animator->play("Shows", show_->restart_second / length);
}

// ---- the camera

void ClosingShow::move_above_card(Ref<Rect> card) {
  leaves_at_ = now().game + leave_delay_seconds;
  card_ = card;
  card_top_ = card->at().y + card->size().y;
}

void ClosingShow::place_above_card(Ref<Rect> card) {
  move_above_card(card);
  leaves_at_ = now().game - camera_move_seconds;  // so the camera has already arrived
  update();
}

Placement ClosingShow::camera_around_hero(float seconds) const {
  const Vector3 eye_orbit = show_->eye.at(seconds);
  Vector3 middle = show_->target.at(seconds);
  middle.x += side_offset;
  float distance = eye_orbit.z;
  if (show_->is_victory) {
    if (const float since_impact = float(now().game - started_at_) - banner_impact_seconds; since_impact > 0)
      middle.y += .06f * std::exp(since_impact * -7) * sine(since_impact * 2600);
    distance *= show_->distance_factor * std::max(1.f, lerp(1.f, canvas_size().y / 1920, 0.6f));  // on a narrow screen
  }
  const Vector3 eye{middle.x - distance * sine(eye_orbit.x), eye_orbit.y, middle.z - distance * cosine(eye_orbit.x)};
  return {eye, Quaternion::look_rotation(middle - eye), {1, 1, 1}};
}

// More room above the card makes the players larger. The field of view changes, not the distance: the rope is behind
// the camera.
static constexpr float camera_distance = 10.7f;
float ClosingShow::fov_factor_above_card() const {
  constexpr float min_factor = 0.62f, max_factor = 3;
  constexpr float hand = 0.2f;  // metres that a notch may hide
  const float visible_height = 2 * camera_distance * half_height_;
  const auto fov_factor = [&](float metres, float canvas_height) {
    return metres / visible_height * 1920 / std::max(canvas_height, 1.f);
  };
  const float height_above_card = canvas_size().y - card_top_,
              below_notch = height_above_card - std::max(offer_height_, notch_height());
  return std::clamp(std::max(fov_factor(show_->highest_hand, height_above_card - offer_height_),
                             fov_factor(show_->highest_hand - hand, below_notch)),
                    min_factor, max_factor);
}

// The players stand on the card's upper edge. The picture is shifted, because a camera that looks down would distort
// them.
float ClosingShow::picture_shift_above_card() const {
  return (card_top_ + show_->distance_in_front - canvas_size().y / 2) / 1920;
}
Placement ClosingShow::camera_above_card(float seconds) const {
  constexpr float eye_level = 1.4f;
  // The stand behind the players is hardly wider than the widest picture.
  const float yaw = 6 / std::max(1.f, fov_factor_above_card()) * sine(seconds * 24);
  const Vector3 feet{side_offset, 0, 0},
      eye = feet + Vector3{-camera_distance * sine(yaw), eye_level, -camera_distance * cosine(yaw)};
  return {eye, Quaternion::look_rotation(feet - eye), {1, 1, 1}};
}

void ClosingShow::update() {
  if (!camera->is_enabled()) return;
  const float seconds_since_start = float(now().game - started_at_),
              seconds_since_leaving = float(now().game - leaves_at_);
  const float blend = std::min(1.f, 5 * float(now().delta));
  if (card_) card_top_ = lerp(card_top_, card_->at().y + card_->size().y, blend);
  const auto rating_popup = find_pop_up("RatingPopup");
  const float covered_height = rating_popup ? rect_of(rating_popup->find("Panel"))->size().y + 18 + notch_height()
                                            : RevertElixir_C::covered_height();
  offer_height_ = lerp(offer_height_, covered_height, blend);
  Node& camera_node = camera->node();
  const auto place_camera = [&](const Placement& start, const Placement& target, float part) {
    camera_node.position(lerp(start.position, target.position, part));
    camera_node.rotation(slerp(start.rotation, target.rotation, part));
  };
  const Vector3 origin = node().position();
  const float above_card = clips::smooth(seconds_since_leaving / camera_move_seconds);
  camera->fov = 2 * arc_tangent(half_height_ * lerp(1.f, fov_factor_above_card(), above_card), 1);
  camera->shift = picture_shift_above_card() * above_card;
  const auto in_world = [&](Placement p) {
    p.position += origin;
    return p;
  };
  place_camera(in_world(camera_around_hero(seconds_since_start)), in_world(camera_above_card(seconds_since_start)),
               above_card);
}

}  // namespace game
