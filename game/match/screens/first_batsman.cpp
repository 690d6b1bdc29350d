#include "game/match/screens/first_batsman.hpp"

#include <algorithm>

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/render/preload.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/touch.hpp"

namespace game {

SCENE_FIELDS(FirstBatsman)

namespace {
constexpr Vector3 stages_origin{0, -700, 0};
constexpr Vector3 wicket_offset{-0.75f, 0.25f, -0.3f};
constexpr float stage_distance = 40;  // metres between two stages
}  // namespace

bool FirstBatsman::flip_coin() { return random_cosmetic(2) == 0; }

void FirstBatsman::created() { node().get<Picture>()->color.a = 0; }

void FirstBatsman::show_coach() {
  remove_figure();
  const auto image = node().get<Picture>();
  image->picture = "ui/coach";
  image->keeps_shape = true;
  image->color = {1, 1, 1, 0};
  fade_to(image, 1, 0.3);
  constexpr float picture_scale = 0.88f;
  node().local.scale = {picture_scale, picture_scale, 1};
  node().get<Rect>()->at(node().get<Rect>()->initial_position() - Vector2{0, 190});
  scale_to(&node(), picture_scale * 1.02f, 1.1).ease(Ease::in_out_sine).loops(endless, Loop::ping_pong);  // breathing
}

void FirstBatsman::show_silhouette() {
  const auto picture = node().get<Picture>();
  picture->color = {0.42f, 0.05f, 0.06f, picture->color.a};
  constexpr float silhouette_scale = 0.88f;  // keeps the bat clear of passing badges
  node().local.scale = {silhouette_scale, silhouette_scale, 1};
  const auto rect = node().get<Rect>();
  rect->at(rect->initial_position() + Vector2{45, 0});
}

void FirstBatsman::rise_into_view() {
  const auto rect = node().get<Rect>();
  const float ground = rect->initial_position().y;
  rect->y(ground - 1100);
  slide_y(rect, ground, 0.35).ease(Ease::out_back).real_time();
}
void FirstBatsman::appear_at_once() {
  const auto picture = node().get<Picture>();
  kill_tweens(picture);
  picture->color.a = 1;
}

void FirstBatsman::show_character(const StageOutfit& outfit, bool is_batting) {
  // For smooth edges. More would cost frame rate, because two figures are drawn.
  constexpr float resolution_scale = 1.15f;
  const bool had_figure = bool(stage_);
  remove_figure();
  outfit_ = outfit;
  const auto picture = node().get<Picture>();
  stage_ = create_figure_stage(picture, stages_origin + Vector3{is_own_team() ? -stage_distance : stage_distance, 0, 0},
                               outfit, resolution_scale);
  static constexpr const char* warm_up_clips[] = {"Greets", "Twirls"};
  static int last = 0;
  last = is_own_team() ? random_cosmetic(2) : 1 - last;  // the rival never warms up like the player's batter
  set_batting_gear(is_batting, stage_);
  play_on_stage(stage_, is_batting ? warm_up_clips[last] : "Tosses", true);
  if (had_figure) {
    picture->color.a = 1;
    punch_scale(Ref<Node>(&node()), {0.08f, 0.08f, 0}, 0.4, 3);
  } else {
    fade_to(picture, 1, 0.3);
  }
}

// The rival stands on the right.
bool FirstBatsman::is_own_team() const { return node().get<Rect>()->initial_position().x < 0; }

void FirstBatsman::trigger(const std::string& action) { stage_ ? play_on_stage(stage_, action) : jump(); }
void FirstBatsman::jump() {  // all that a plain picture can do
  const auto rect = node().get<Rect>();
  const float ground = rect->at().y;
  auto jumps = sequence();
  for (float height : {90.f, 45.f})
    jumps.add(slide_y(rect, ground + height, 0.3).ease(Ease::out_sine))
        .add(slide_y(rect, ground, 0.3).ease(Ease::in_sine));
}
void FirstBatsman::challenge_rival(bool with_bat) {
  if (is_own_team()) trigger(with_bat ? "points below" : "beckons below");
  else trigger(with_bat ? "faces the ball" : "beckons above");  // a pointing bat would be behind the name
}
void FirstBatsman::make_room(bool for_cards) {
  const float offset = is_own_team() ? 150 : 10;  // the cards hide the rival's legs
  const auto rect = node().get<Rect>();
  slide_y(rect, rect->at().y + (for_cards ? -offset : offset), 1).ease(Ease::in_out_back);
}
void FirstBatsman::preload_faces() const {
  for (Face face : {Face::laughing, Face::beaten}) preload_picture(face_texture(outfit_.character, face));
}
void FirstBatsman::watch_coin() {
  preload_faces();
  trigger(is_own_team() ? "watches below" : "watches above");
  const auto rect = node().get<Rect>();  // names and badges are gone: there is room beside the coin
  slide_x(rect, rect->initial_position().x + (is_own_team() ? 60.f : -50.f), 0.6).ease(Ease::in_out_sine);
}
void FirstBatsman::react_to_toss(bool won, int bowler) {  // the winner of the toss bats
  const auto rect = node().get<Rect>();
  slide_x(rect, rect->initial_position().x, 0.5).ease(Ease::in_out_sine);
  if (!stage_) return won ? jump() : void();
  set_face(won ? Face::laughing : Face::beaten);
  if (won) trigger("wins " + std::to_string(random_cosmetic(2)));
  else start(replace_with_bowler(bowler));
}
Routine FirstBatsman::replace_with_bowler(int bowler) {
  co_await real_seconds(0.25);
  const auto picture = node().get<Picture>();
  fade_to(picture, 0, 0.12).real_time();
  co_await real_seconds(0.12);
  outfit_.character = bowler;
  dress_for_close_up(stage_->find("Batsman/Figure"), outfit_.character, outfit_.jersey, outfit_.shoes);
  set_batting_gear(false, stage_);
  preload_faces();
  play_on_stage(stage_, "Tosses", true);
  fade_to(picture, 1, 0.24).real_time();
}
void FirstBatsman::set_face(Face face) { set_stage_face(stage_, outfit_.character, face); }
void FirstBatsman::show_role(bool is_batting, bool with_gesture) {
  trigger(std::string(is_batting ? "bats" : "bowls") + (with_gesture ? " gladly" : ""));
  if (!is_batting || is_own_team() || !stage_) return;  // a plain picture can't swing a bat
  constexpr float room_for_bat = 380;                   // room for the bat on the right, where the card ends
  animation_speed_ = 1.3f;                              // the bat is down again before the batter moves back
  const auto rect = node().get<Rect>();
  slide_x(rect, rect->initial_position().x - room_for_bat, 0.3).ease(Ease::in_out_sine).then([=, this] {
    slide_x(rect, rect->initial_position().x, 0.4).ease(Ease::in_out_sine).delay(1.2).then([this] {
      animation_speed_ = 1;
    });
  });
}

// ---- the first ball

void FirstBatsman::bowl() {
  trigger(is_own_team() ? "bowls below" : "bowls above");
  preload_faces();
}
void FirstBatsman::face_ball() {
  trigger("faces the ball");
  preload_faces();
  const float room_for_stroke = is_own_team() ? 165 : 130;  // for the stroke, which moves the batter towards the badge
  const auto rect = node().get<Rect>();
  slide_x(rect, rect->initial_position().x - room_for_stroke, 0.3)
      .ease(Ease::in_out_sine)
      .delay(bowl_seconds)
      .real_time();
}
void FirstBatsman::swing(bool is_hit) { trigger(is_hit ? "bats" : "misses"); }
void FirstBatsman::add_wicket() {
  if (const auto old_wicket = stage_->find("Wicket")) old_wicket->destroy();
  add_stumps(stage_, wicket_offset)->activate(true);
}
Vector3 FirstBatsman::wicket_position() const {
  return card_position(stage_->position() + wicket_offset + Vector3{0, 0.5f, 0});
}
void FirstBatsman::lose_wicket() { scatter_stumps(stage_->find("Wicket"), 0.9); }
Vector3 FirstBatsman::top_of_head() const {
  return card_position(stage_->find("Batsman/Figure")->find("Neck/Head")->position() + Vector3{0, 0.55f, 0});
}
void FirstBatsman::flinch() {
  const Ref<Node> figure = &node();
  complete_tweens(figure);
  punch_scale(figure, {0.03f, -0.06f, 0}, 0.25, 3).real_time();
}
void FirstBatsman::react(bool is_success, bool is_batting) {
  set_face(is_success ? Face::laughing : Face::beaten);
  if (is_batting) {  // the stroke's clip continues by itself and ends in the middle of the picture
    const auto rect = node().get<Rect>();
    constexpr float room_for_bat = 100;  // the bat is raised towards the edge
    if (is_own_team())
      slide_x(rect, rect->initial_position().x + room_for_bat, 0.4).ease(Ease::in_out_sine).delay(1.15).real_time();
    return;
  }
  trigger(is_success ? "wins 1" : "loses " + std::to_string(random_cosmetic(2)));
}

Vector3 FirstBatsman::card_position(Vector3 stage_position) const {
  const Vector3 pixel = stage_->find("Eye")->get<Camera>()->world_to_screen(stage_position);
  const Vector2 canvas_point = node().get<Rect>()->point({pixel.x, pixel.y});
  return {canvas_point.x, canvas_point.y, 0};
}
Vector3 FirstBatsman::hand_position() const { return card_position(stage_->find("Batsman/Thrown/Ball")->position()); }
Vector3 FirstBatsman::contact_position() const {
  constexpr Vector3 contact_offset{0.3f, 0.95f, 0.6f};
  return card_position(stage_->find("Batsman")->matrix().point(contact_offset));
}

// The introduction speeds up game time, but the figure moves in real time.
void FirstBatsman::update() {
  if (!stage_ || now().delta <= 0) return;
  for (auto& part : stage_->get_all<Animator>()) part->speed = animation_speed_ * float(now().real_delta / now().delta);
}

// Follows a stroke that would leave the card. If there is a wicket, it stays in view too.
void FirstBatsman::late_update() {
  if (!stage_) return;
  const float max_sway = stage_->find("Wicket") ? 0.2f : 0.12f;
  const float hip_offset = stage_->find("Batsman/Figure/Hip_Root")->position().x - stage_->position().x;
  stage_->find("Eye")->local.position.x = hip_offset - std::clamp(hip_offset, -max_sway, max_sway);
}

void FirstBatsman::remove_figure() {
  stop_routines();
  if (stage_) {
    stage_->activate(false);
    stage_->destroy();  // at once, because the next one stands in the same place
  }
  stage_ = {};
  animation_speed_ = 1;
  kill_tweens(&node());
  node().local.scale = {1, 1, 1};
  node().get<Rect>()->at(node().get<Rect>()->initial_position());
  const auto picture = node().get<Picture>();
  picture->color.a = 0;
  picture->texture = {};
}

}  // namespace game
