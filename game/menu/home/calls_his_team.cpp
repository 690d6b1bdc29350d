#include "game/menu/home/calls_his_team.hpp"

#include <algorithm>

#include "engine/animation/animator.hpp"
#include "engine/render/ahead.hpp"
#include "engine/render/camera.hpp"
#include "engine/tween/tween.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/man_on_stage.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

SCENE_FIELDS(CallsHisTeam, ball, stadium, team)

void CallsHisTeam::enabled() {
  const auto& men = PlayerRoster2::instance().side(false).tmChar;
  while (team->child_count() < men.size()) copy(team->child(0), team);
  for (std::size_t i = 0; i < men.size(); ++i) {
    team->child(i)->find("Head")->get<Picture>()->picture = character_portrait(men[i]);
    read_soon(character_portrait(men[i]));
  }
  const auto picture = node().get<Picture>();
  stage_ = bring_on_stage(picture, {0, -1700, 0},
                          {PlayerRoster2::instance().teamConfiguration.GetBattingOrder(0),
                           CustomizationScreen_C::jerseySelectedID, CustomizationScreen_C::shoesSelectedID});
  constexpr double empty_time = 0.05;  // seconds; hides the first, still empty frames of the picture
  fade_to(picture, 1, 0.15).delay(empty_time).real_time();
  start(hits_it());
}

Vector3 CallsHisTeam::meets_it() const {
  const Vector3 seen =
      stage_->find("Eye")->get<Camera>()->world_to_screen(stage_->find("Batsman")->matrix().point(stroke_meets_at));
  const Vector2 there = node().get<Rect>()->point({seen.x, seen.y});
  return {there.x, there.y, 0};
}

Routine CallsHisTeam::hits_it() {  // the ball comes from the camera
  constexpr double flies = 0.22;
  constexpr float steps_aside = 215;
  act_on(stage_, "PointsAbove", true);  // shows where the ball will go
  co_await real_seconds(0.7);
  act_on(stage_, "bats");
  const Vector2 all = canvas_size();
  const auto fly = [this](Vector3 to, float size, double seconds) {
    move_to(ball, to, seconds).ease(Ease::linear).real_time();
    scale_to(ball, size, seconds).ease(Ease::out_quad).real_time();
    spin(ball, {0, 0, -500}, seconds).ease(Ease::linear).real_time();
  };
  ball->position({all.x * 0.6f, -all.y * 0.1f, 0}), ball->local.scale = {6, 6, 1};
  ball->activate(true);
  fly(meets_it(), 0.5f, stroke_meets_after);
  co_await real_seconds(stroke_meets_after);
  play_sound(PalvSoundManager::RUNS_6);
  const auto place = node().get<Rect>();
  const float home = place->home().x;
  slide_x(place, home - steps_aside, 0.25).real_time();  // so the batsman stands behind the stadium after the stroke
  fly(stadium->position(), 0.3f, flies);
  co_await real_seconds(flies);
  ball->activate(false);
  punch_scale(stadium, {0.3f, 0.3f, 0}, 0.5, 4).real_time();
  play_sound("cheer");
  team_comes();
  co_await real_seconds(0.45);
  act_on(stage_, "wins 1");
  slide_x(place, home, 0.2).real_time();
}

void CallsHisTeam::team_comes() {
  constexpr double next = 0.07, jumps = 0.4;
  constexpr float apart = 55, size = 0.26f;
  const auto count = team->child_count();
  for (std::size_t i = 0; i < count; ++i) {
    const Ref<Node> man = team->child(i);
    man->position(stadium->position());
    move_local(man, {apart * (float(i) - float(count - 1) / 2), 0, 0}, jumps)
        .ease(Ease::out_back)
        .delay(next * double(i))
        .real_time();
    scale_to(man, size, jumps / 2).delay(next * double(i)).real_time();
  }
}

void CallsHisTeam::update() {  // loading causes long frames, so the animators run in real time
  if (!stage_ || now().delta <= 0) return;
  for (auto& part : stage_->get_all<Animator>()) part->speed = float(now().real_delta / now().delta);
}

void CallsHisTeam::leave() {
  stop_routines();
  ball->activate(false);
  if (stage_) stage_->activate(false), stage_->destroy();
  stage_ = {};
  for (std::size_t i = 0; i < team->child_count(); ++i) {  // other screens show the stadium without the team
    kill_tweens(Ref<Object>(team->child(i)));
    team->child(i)->local.scale = {};
  }
  kill_tweens(Ref<Object>(&node()));
  node().get<Rect>()->at(node().get<Rect>()->home());
  const auto picture = node().get<Picture>();
  picture->color.a = 0;
  picture->texture = {};
}

}  // namespace game
