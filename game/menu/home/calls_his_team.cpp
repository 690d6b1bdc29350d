#include "game/menu/home/calls_his_team.hpp"

#include <algorithm>

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/preload.hpp"
#include "engine/tween/tween.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/close_up_stage.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

SCENE_FIELDS(CallsHisTeam, ball, stadium, team)

void CallsHisTeam::enabled() {
  const auto& characters = PlayerRoster2::instance().side(false).tmChar;
  while (team->child_count() < characters.size()) copy(team->child(0), team);
  for (std::size_t i = 0; i < characters.size(); ++i) {
    team->child(i)->find("Head")->get<Picture>()->picture = character_portrait(characters[i]);
    preload_picture(character_portrait(characters[i]));
  }
  const auto picture = node().get<Picture>();
  stage_ = create_figure_stage(picture, {0, -1700, 0},
                               {PlayerRoster2::instance().teamConfiguration.GetBattingOrder(0),
                                CustomizationScreen_C::jerseySelectedID, CustomizationScreen_C::shoesSelectedID});
  constexpr double empty_time = 0.05;  // seconds; hides the first, still empty frames of the picture
  fade_to(picture, 1, 0.15).delay(empty_time).real_time();
  start(play_stroke());
}

Vector3 CallsHisTeam::contact_point() const {
  const Vector3 viewport_point =
      stage_->find("Eye")->get<Camera>()->world_to_screen(stage_->find("Batsman")->matrix().point(bat_contact_point));
  const Vector2 canvas_point = node().get<Rect>()->point({viewport_point.x, viewport_point.y});
  return {canvas_point.x, canvas_point.y, 0};
}

Routine CallsHisTeam::play_stroke() {  // the ball comes from the camera
  constexpr double flight_seconds = 0.22;
  constexpr float side_step = 215;
  play_on_stage(stage_, "PointsAbove", true);  // shows where the ball will go
  co_await real_seconds(0.7);
  play_on_stage(stage_, "bats");
  const Vector2 canvas = canvas_size();
  const auto animate_ball = [this](Vector3 to, float size, double seconds) {
    move_to(ball, to, seconds).ease(Ease::linear).real_time();
    scale_to(ball, size, seconds).ease(Ease::out_quad).real_time();
    spin(ball, {0, 0, -500}, seconds).ease(Ease::linear).real_time();
  };
  ball->position({canvas.x * 0.6f, -canvas.y * 0.1f, 0});
  ball->local.scale = {6, 6, 1};
  ball->activate(true);
  animate_ball(contact_point(), 0.5f, bat_contact_seconds);
  co_await real_seconds(bat_contact_seconds);
  play_sound(PalvSoundManager::RUNS_6);
  const auto rect = node().get<Rect>();
  const float home_x = rect->initial_position().x;
  slide_x(rect, home_x - side_step, 0.25).real_time();  // so the batsman stands behind the stadium after the stroke
  animate_ball(stadium->position(), 0.3f, flight_seconds);
  co_await real_seconds(flight_seconds);
  ball->activate(false);
  punch_scale(stadium, {0.3f, 0.3f, 0}, 0.5, 4).real_time();
  play_sound("cheer");
  show_team();
  co_await real_seconds(0.45);
  play_on_stage(stage_, "wins 1");
  slide_x(rect, home_x, 0.2).real_time();
}

void CallsHisTeam::show_team() {
  constexpr double stagger_seconds = 0.07, jump_seconds = 0.4;
  constexpr float spacing = 55, size = 0.26f;
  const auto count = team->child_count();
  for (std::size_t i = 0; i < count; ++i) {
    const Ref<Node> player = team->child(i);
    player->position(stadium->position());
    move_local(player, {spacing * (float(i) - float(count - 1) / 2), 0, 0}, jump_seconds)
        .ease(Ease::out_back)
        .delay(stagger_seconds * double(i))
        .real_time();
    scale_to(player, size, jump_seconds / 2).delay(stagger_seconds * double(i)).real_time();
  }
}

void CallsHisTeam::update() {  // loading causes long frames, so the animators run in real time
  if (!stage_ || now().delta <= 0) return;
  for (auto& animator : stage_->get_all<Animator>()) animator->speed = float(now().real_delta / now().delta);
}

void CallsHisTeam::reset() {
  stop_routines();
  ball->activate(false);
  if (stage_) {
    stage_->activate(false);
    stage_->destroy();
  }
  stage_ = {};
  for (std::size_t i = 0; i < team->child_count(); ++i) {  // other screens show the stadium without the team
    kill_tweens(team->child(i));
    team->child(i)->local.scale = {};
  }
  kill_tweens(&node());
  node().get<Rect>()->at(node().get<Rect>()->initial_position());
  const auto picture = node().get<Picture>();
  picture->color.a = 0;
  picture->texture = {};
}

}  // namespace game
