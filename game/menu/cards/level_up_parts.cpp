#include "game/menu/cards/level_up_parts.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/man_on_stage.hpp"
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

void ManFromCard::get_ready(int character) {
  leave();
  const auto picture = node().get<Picture>();
  stage_ = bring_on_stage(picture, {0, -1200, 0},
                          {character, CustomizationScreen_C::jerseySelectedID, CustomizationScreen_C::shoesSelectedID});
  face_on_stage(stage_, character, Face::laughs);
  bats_ = CharacterSystem4_Data::GetCharacterRole(character) != Role::BOWLER;
  wear_for(bats_, stage_);
  if (!bats_) put_stumps(stage_, wicket);
  stage_->find("Eye")->get<Camera>()->depth = 4;
  light->texture = picture->texture;
  light->color.a = 0;
}

void ManFromCard::leap() {
  if (!stage_) return;
  act_on(stage_, bats_ ? "Leaps" : "Pumps", true);
  node().get<Picture>()->color.a = light->color.a = 1;
  fade_to(light, 0, 0.35).ease(Ease::in_quad).real_time();
  node().local.scale = {0.6f, 0.6f, 1};
  scale_to(Ref<Node>(&node()), 1, 0.4).ease(Ease::out_back).real_time();
}

// ---- the ball comes from the camera, or flies to the wicket in front of it

Vector3 ManFromCard::seen(Vector3 place) const {
  const Vector3 part = stage_->find("Eye")->get<Camera>()->world_to_screen(place);
  const Vector2 size = node().get<Rect>()->size();
  return node().position() + Vector3{(part.x - 0.5f) * size.x, (part.y - 0.5f) * size.y, 0};
}

void ManFromCard::ball_flies(Vector3 to, float size, double seconds) {
  ball->activate(true);
  move_to(ball, to, seconds).ease(Ease::linear).real_time();
  scale_to(ball, size, seconds).ease(size > 1 ? Ease::in_quad : Ease::out_quad).real_time();
}

double ManFromCard::play() {
  if (!stage_) return 0;
  act_on(stage_, bats_ ? "bats" : "bowls below");
  if (!bats_) {
    const Ref<Node> stumps = stage_->find("Wicket");
    stumps->activate(true);
    stumps->local.scale = {1, 0, 1}, scale_to(stumps, 1, 0.25).ease(Ease::out_back).real_time();
    return release_time;
  }
  ball->position({0, canvas_size().y, 0});
  ball->local.scale = {5, 5, 1};
  ball_flies(seen(stage_->find("Batsman")->matrix().point(stroke_meets_at)), 1, stroke_meets_after);
  return stroke_meets_after;
}

void ManFromCard::hold(bool on) {
  if (!stage_) return;
  for (auto& part : stage_->get_all<Animator>()) part->speed = on ? 0.f : 1.f;
}

void ManFromCard::finish() {
  if (!stage_) return;
  hold(false);
  start(bats_ ? hits_it_at_you() : hits_the_wicket());
}

void ManFromCard::cracks(Vector3 place) {
  crack->position(place);
  crack->activate(false), crack->activate(true);  // restarts its particles
  shake_move(Ref<Node>(&node()), {22, 22, 0}, 0.3, 24).real_time();
  play_sound(PalvSoundManager::RUNS_6);
}

Routine ManFromCard::hits_it_at_you() {
  constexpr double flies = 0.3;
  cracks(ball->position());
  ball_flies(node().position(), 26, flies);
  move_local(stage_->find("Eye"), {camera_shift, 0, 0}, flies, x_axis).ease(Ease::out_quad).real_time();
  co_await real_seconds(flies);
  ball->activate(false);
}

Routine ManFromCard::hits_the_wicket() {
  constexpr double flies = 0.2, falls = 0.8;
  const Vector3 middle = seen(stage_->position() + wicket + Vector3{0, 0.5f, 0});
  ball->position(seen(stage_->find("Batsman/Figure")->find("Wrist_JNT_IK_L")->position()));
  ball->local.scale = {1, 1, 1};
  stage_->find("Batsman/Thrown")->activate(false);  // `ball` replaces it from here on
  ball_flies(middle, 2.2f, flies);
  co_await real_seconds(flies);
  ball->activate(false);
  cracks(middle);
  act_on(stage_, "wins 1");
  scatter(stage_->find("Wicket"), falls);
}

void ManFromCard::leave() {
  for (const auto& one : {ball, crack}) one->activate(false);
  if (!stage_) return;
  stop_routines();
  stage_->destroy(), stage_ = {};
  const auto picture = node().get<Picture>();
  picture->color.a = light->color.a = 0;
  picture->texture = light->texture = {};
}

// ---- improved figures

namespace {
constexpr int usual_batsman = 4;  // timing level of a typical batsman
const char* gain_of(Role role) {
  return role == Role::BOWLER        ? "Harder to hit!"
         : role == Role::ALL_ROUNDER ? "Better with bat and ball!"
                                     : "More time to hit!";
}
}  // namespace

// Zooms in on the end of the gold, so that the change fills a third of the visible bar.
void LevelUpFigures::look_at(float one_end, float other_end, bool gold_is_before) {
  const float changes = std::abs(other_end - one_end);
  shown_ = 3 * changes;
  first_shown_ = std::min(one_end, other_end) - changes * (gold_is_before ? 1.3f : 0.7f);
}
float LevelUpFigures::place_of(float share) const {
  return (std::clamp((share - first_shown_) / shown_, 0.f, 1.f) - 0.5f) * rect_of(perfect->node().parent())->size().x;
}
void LevelUpFigures::lay(const Ref<Rect>& part, float from, float to) const {
  const float begin = place_of(std::min(from, to)), end = place_of(std::max(from, to));
  part->size({end - begin, part->size().y});
  part->x((begin + end) / 2);
}

void LevelUpFigures::come(int character, int rating_before) {
  node().activate(true);
  start(tell(character, rating_before));
}

// Shows a swipe that was mistimed before the upgrade. It is perfect now, because the gold has grown. A bowler's card
// shows a batsman's bar instead, where the gold has shrunk.
Routine LevelUpFigures::tell(int character, int rating_before) {
  const Role role = CharacterSystem4_Data::GetCharacterRole(character);
  const bool bowls = role == Role::BOWLER;
  const int level = bowls ? usual_batsman : CharacterSystem4_Data::GetCharacterTimingWindowLevel(character);
  const TimingBar was = timing_bar(level, false),
                  is = timing_bar(std::min(bowls ? level - 1 : level + 1, best_timing_level), false);
  const int edge = was[1] != is[1] ? 1 : 2;
  const int now = PlayerRatingManager::GetPlayerRating(
      PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character), character);
  const auto pops = [](const Ref<Label>& label) {
    label->color.a = 1;
    label->node().local.scale = {0.3f, 0.3f, 1};
    scale_to(Ref<Node>(&label->node()), 1, 0.3).ease(Ease::out_back).real_time();
  };
  rating->text = std::to_string(rating_before);
  more->text = "+" + std::to_string(now - rating_before);
  gain->text = gain_of(role);
  more->color.a = gain->color.a = 0;
  look_at(was[edge], is[edge], edge == 2);
  lay(perfect, was[1], was[2]);
  mark->x(place_of(was[edge]));
  changed->node().activate(false);
  changed->node().get<Picture>()->color = Color::hex(bowls ? 0xe5383b : 0xfffbd0);
  pointer->x(place_of(0));

  const auto whole = node().get<Group>();
  const Ref<Rect> place = rect_of(&node());
  whole->alpha = 0, fade_to(whole, 1, 0.2).real_time();
  place->at(place->home() - Vector2{0, 160});
  slide_y(place, place->home().y, 0.35).ease(Ease::out_back).real_time();
  co_await real_seconds(0.3);

  const double comes = man->play();
  slide_x(pointer, place_of((was[edge] + is[edge]) / 2), comes).ease(Ease::linear).real_time();
  play_sound(PalvSoundManager::PROGRESSBAR_TALLY);
  count_whole(rating, rating_before, now, comes, [label = rating](std::int64_t n) {
    label->text = std::to_string(n);
  }).real_time();
  co_await real_seconds(comes);

  man->hold(true);  // everything waits for the gold
  play_sound(PalvSoundManager::PRIZE_REVEAL02);
  changed->node().activate(true);
  count_to(changed, was[edge], is[edge], 0.3, [this, from = was[edge]](float to) { lay(changed, from, to); })
      .ease(Ease::out_cubic)
      .real_time();
  co_await real_seconds(0.4);
  man->finish();
  punch_scale(&pointer->node(), {0.4f, -0.4f, 0}, 0.4, 3, 0.6f).real_time();
  co_await real_seconds(0.32);  // until the ball has passed
  if (now > rating_before) pops(more);
  pops(gain);
}

}  // namespace game
