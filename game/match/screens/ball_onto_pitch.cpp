#include "game/match/screens/ball_onto_pitch.hpp"

#include <utility>

#include "engine/render/camera.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/touch.hpp"
#include "game/core/sounds.hpp"
#include "game/core/widgets/last_scene.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/camera_controller.hpp"

namespace game {

SCENE_FIELDS(BallOntoPitch)

namespace {
constexpr double comes = 0.26, goes = 0.65;
constexpr Real longest_wait = 1500ms;  // after that, the curtain says whom the player is waiting for
constexpr float scale_in_hand = 0.12f;

Vector3 bowlers_hand() {
  const Vector2 all = canvas_size();
  const auto bowler = find_any<BowlerController2>();
  if (!bowler || !bowler->rightHand || !CameraController::instance) return {all.x / 2, all.y / 2, 0};
  const Vector2 hand = seen(bowler->rightHand->position());
  return {hand.x, hand.y, 0};
}
void hide_bowlers_ball(bool hidden) {  // the flying ball takes its place
  if (const auto bowler = find_any<BowlerController2>(); bowler && bowler->ball) bowler->ball->activate(!hidden);
}
}  // namespace

void BallOntoPitch::enabled() {
  node().get<Picture>()->color.a = 0;
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BallOntoPitch::all_are_ready});
}
void BallOntoPitch::disabled() {
  stop_routines();
  if (std::exchange(hides_his_, false)) hide_bowlers_ball(false);
  kill_tweens(Ref<Object>(&node()));
}

void BallOntoPitch::come_down(const Ref<Node>& last_seen) {
  disabled();
  LastScene::stays(true);
  are_ready_ = false;
  node().position(last_seen->position());
  node().local.scale = last_seen->local.scale;
  node().get<Picture>()->color.a = 1;
  start(lead_on());
}

Routine BallOntoPitch::lead_on() {
  const Ref<Node> ball = &node();
  const Vector2 all = canvas_size();
  const float fills_all = 1.3f * length(all) / node().get<Rect>()->size().x;
  move_to(ball, {all.x / 2, all.y / 2, 0}, comes).ease(Ease::out_quad).real_time();
  scale_to(ball, fills_all, comes).ease(Ease::in_quad).real_time();
  spin(ball, {0, 0, -200}, 2).ease(Ease::linear).real_time();
  co_await real_seconds(comes);
  LastScene::goes();

  const Real until = now().real + longest_wait;
  while (!are_ready_ && now().real < until) co_await next_frame;
  // The ball starts slowly and hides the curtain's strips until they are gone.
  if (are_ready_) co_await real_seconds(0.1);

  play_sound("cheer");
  scale_to(ball, scale_in_hand, goes).ease(Ease::in_out_cubic).real_time();
  const Vector3 from = node().position();
  hide_bowlers_ball(hides_his_ = true);
  const auto since = [begun = now().real] { return std::chrono::duration<double>(now().real - begun).count(); };
  for (double time = 0; time < goes; time = since()) {  // the bowler's hand moves meanwhile
    const float part = float(time / goes);
    node().position(lerp(from, bowlers_hand(), part * part * (3 - 2 * part)));
    co_await next_frame;
  }
  hide_bowlers_ball(hides_his_ = false);
  node().get<Picture>()->color.a = 0;
}

}  // namespace game
