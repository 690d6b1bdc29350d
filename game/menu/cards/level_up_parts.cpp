#include "game/menu/cards/level_up_parts.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/close_up_stage.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

SCENE_FIELDS(ManFromCard, light, ball, crack)
SCENE_FIELDS(LevelUpFigures, rating, more, gain, perfect, mark, changed, pointer, man)

// ---- the figure

namespace {
constexpr double release_time = 0.46;      // seconds until a bowler releases the ball
constexpr float camera_shift = -0.45f;     // follows a batsman's stroke
constexpr Vector3 wicket{0, 0.35f, 3.4f};  // in front of the figure, near the camera
}  // namespace

void ManFromCard::prepare_figure(int character) {
  remove_figure();
  const auto picture = node().get<Picture>();
  stage_ =
      create_figure_stage(picture, {0, -1200, 0},
                          {character, CustomizationScreen_C::jerseySelectedID, CustomizationScreen_C::shoesSelectedID});
  set_stage_face(stage_, character, Face::laughing);
  is_batting_ = CharacterSystem4_Data::GetCharacterRole(character) != Role::BOWLER;
  set_batting_gear(is_batting_, stage_);
  if (!is_batting_) add_stumps(stage_, wicket);
  stage_->find("Eye")->get<Camera>()->depth = 4;
  light->texture = picture->texture;
  light->color.a = 0;
}

void ManFromCard::leap_out() {
  if (!stage_) return;
  play_on_stage(stage_, is_batting_ ? "Leaps" : "Pumps", true);
  node().get<Picture>()->color.a = light->color.a = 1;
  fade_to(light, 0, 0.35).ease(Ease::in_quad).real_time();
  node().local.scale = {0.6f, 0.6f, 1};
  scale_to(Ref<Node>(&node()), 1, 0.4).ease(Ease::out_back).real_time();
}

// ---- the ball comes from the camera, or flies to the wicket in front of it

Vector3 ManFromCard::canvas_point(Vector3 world_point) const {
  const Vector3 viewport_point = stage_->find("Eye")->get<Camera>()->world_to_screen(world_point);
  const Vector2 size = node().get<Rect>()->size();
  return node().position() + Vector3{(viewport_point.x - 0.5f) * size.x, (viewport_point.y - 0.5f) * size.y, 0};
}

void ManFromCard::animate_ball(Vector3 to, float size, double seconds) {
  ball->activate(true);
  move_to(ball, to, seconds).ease(Ease::linear).real_time();
  scale_to(ball, size, seconds).ease(size > 1 ? Ease::in_quad : Ease::out_quad).real_time();
}

double ManFromCard::start_action() {
  if (!stage_) return 0;
  play_on_stage(stage_, is_batting_ ? "bats" : "bowls below");
  if (!is_batting_) {
    const Ref<Node> stumps = stage_->find("Wicket");
    stumps->activate(true);
    stumps->local.scale = {1, 0, 1};
    scale_to(stumps, 1, 0.25).ease(Ease::out_back).real_time();
    return release_time;
  }
  ball->position({0, canvas_size().y, 0});
  ball->local.scale = {5, 5, 1};
  animate_ball(canvas_point(stage_->find("Batsman")->matrix().point(bat_contact_point)), 1, bat_contact_seconds);
  return bat_contact_seconds;
}

void ManFromCard::freeze(bool frozen) {
  if (!stage_) return;
  for (auto& animator : stage_->get_all<Animator>()) animator->speed = frozen ? 0.f : 1.f;
}

void ManFromCard::finish_action() {
  if (!stage_) return;
  freeze(false);
  start(is_batting_ ? hit_towards_camera() : bowl_at_wicket());
}

void ManFromCard::show_impact(Vector3 point) {
  crack->position(point);
  crack->activate(false);
  crack->activate(true);  // restarts its particles
  shake_move(Ref<Node>(&node()), {22, 22, 0}, 0.3, 24).real_time();
  play_sound(PalvSoundManager::RUNS_6);
}

Routine ManFromCard::hit_towards_camera() {
  constexpr double flight_seconds = 0.3;
  show_impact(ball->position());
  animate_ball(node().position(), 26, flight_seconds);
  move_local(stage_->find("Eye"), {camera_shift, 0, 0}, flight_seconds, x_axis).ease(Ease::out_quad).real_time();
  co_await real_seconds(flight_seconds);
  ball->activate(false);
}

Routine ManFromCard::bowl_at_wicket() {
  constexpr double flight_seconds = 0.2, fall_seconds = 0.8;
  const Vector3 wicket_center = canvas_point(stage_->position() + wicket + Vector3{0, 0.5f, 0});
  ball->position(canvas_point(stage_->find("Batsman/Figure")->find("Wrist_JNT_IK_L")->position()));
  ball->local.scale = {1, 1, 1};
  stage_->find("Batsman/Thrown")->activate(false);  // `ball` replaces it from here on
  animate_ball(wicket_center, 2.2f, flight_seconds);
  co_await real_seconds(flight_seconds);
  ball->activate(false);
  show_impact(wicket_center);
  play_on_stage(stage_, "wins 1");
  scatter_stumps(stage_->find("Wicket"), fall_seconds);
}

void ManFromCard::remove_figure() {
  for (const auto& effect : {ball, crack}) effect->activate(false);
  if (!stage_) return;
  stop_routines();
  stage_->destroy();
  stage_ = {};
  const auto picture = node().get<Picture>();
  picture->color.a = light->color.a = 0;
  picture->texture = light->texture = {};
}

// ---- improved figures

namespace {
constexpr int typical_timing_level = 4;
const char* gain_of(Role role) {
  return role == Role::BOWLER        ? "Harder to hit!"
         : role == Role::ALL_ROUNDER ? "Better with bat and ball!"
                                     : "More time to hit!";
}
}  // namespace

// Zooms in on the end of the gold, so that the change fills a third of the visible bar.
void LevelUpFigures::zoom_to_change(float old_end, float new_end, bool is_upper_end) {
  const float change = std::abs(new_end - old_end);
  visible_length_ = 3 * change;
  visible_start_ = std::min(old_end, new_end) - change * (is_upper_end ? 1.3f : 0.7f);
}
float LevelUpFigures::bar_x(float fraction) const {
  return (std::clamp((fraction - visible_start_) / visible_length_, 0.f, 1.f) - 0.5f) *
         rect_of(perfect->node().parent())->size().x;
}
void LevelUpFigures::place_part(const Ref<Rect>& part, float from, float to) const {
  const float start_x = bar_x(std::min(from, to)), end_x = bar_x(std::max(from, to));
  part->size({end_x - start_x, part->size().y});
  part->x((start_x + end_x) / 2);
}

void LevelUpFigures::show_upgrade(int character, int rating_before) {
  node().activate(true);
  start(play_upgrade(character, rating_before));
}

// Shows a swipe that was mistimed before the upgrade. It is perfect now, because the gold has grown. A bowler's card
// shows a batsman's bar instead, where the gold has shrunk.
Routine LevelUpFigures::play_upgrade(int character, int rating_before) {
  const Role role = CharacterSystem4_Data::GetCharacterRole(character);
  const bool is_bowler = role == Role::BOWLER;
  const int level = is_bowler ? typical_timing_level : CharacterSystem4_Data::GetCharacterTimingWindowLevel(character);
  const TimingBar old_bar = timing_bar(level, false),
                  new_bar = timing_bar(std::min(is_bowler ? level - 1 : level + 1, best_timing_level), false);
  const int changed_edge = old_bar[1] != new_bar[1] ? 1 : 2;
  const int new_rating = PlayerRatingManager::GetPlayerRating(
      PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character), character);
  const auto pop_in = [](const Ref<Label>& label) {
    label->color.a = 1;
    label->node().local.scale = {0.3f, 0.3f, 1};
    scale_to(Ref<Node>(&label->node()), 1, 0.3).ease(Ease::out_back).real_time();
  };
  rating->text = std::to_string(rating_before);
  more->text = "+" + std::to_string(new_rating - rating_before);
  gain->text = gain_of(role);
  more->color.a = gain->color.a = 0;
  zoom_to_change(old_bar[changed_edge], new_bar[changed_edge], changed_edge == 2);
  place_part(perfect, old_bar[1], old_bar[2]);
  mark->x(bar_x(old_bar[changed_edge]));
  changed->node().activate(false);
  changed->node().get<Picture>()->color = Color::hex(is_bowler ? 0xe5383b : 0xfffbd0);
  pointer->x(bar_x(0));

  const auto group = node().get<Group>();
  const Ref<Rect> rect = rect_of(&node());
  group->alpha = 0;
  fade_to(group, 1, 0.2).real_time();
  rect->at(rect->initial_position() - Vector2{0, 160});
  slide_y(rect, rect->initial_position().y, 0.35).ease(Ease::out_back).real_time();
  co_await real_seconds(0.3);

  const double action_seconds = man->start_action();
  slide_x(pointer, bar_x((old_bar[changed_edge] + new_bar[changed_edge]) / 2), action_seconds)
      .ease(Ease::linear)
      .real_time();
  play_sound(PalvSoundManager::PROGRESSBAR_TALLY);
  count_integer(rating, rating_before, new_rating, action_seconds, [label = rating](std::int64_t n) {
    label->text = std::to_string(n);
  }).real_time();
  co_await real_seconds(action_seconds);

  man->freeze(true);  // everything waits for the gold
  play_sound(PalvSoundManager::PRIZE_REVEAL02);
  changed->node().activate(true);
  count_to(changed, old_bar[changed_edge], new_bar[changed_edge], 0.3,
           [this, from = old_bar[changed_edge]](float to) { place_part(changed, from, to); })
      .ease(Ease::out_cubic)
      .real_time();
  co_await real_seconds(0.4);
  man->finish_action();
  punch_scale(&pointer->node(), {0.4f, -0.4f, 0}, 0.4, 3, 0.6f).real_time();
  co_await real_seconds(0.32);  // until the ball has passed
  if (new_rating > rating_before) pop_in(more);
  pop_in(gain);
}

}  // namespace game
