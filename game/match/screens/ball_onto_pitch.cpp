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
constexpr double approach_seconds = 0.26, flight_seconds = 0.65;
constexpr RealTime max_wait = 1500ms;  // after that, the curtain says whom the player is waiting for
constexpr float scale_in_hand = 0.12f;

Vector3 bowler_hand_position() {
  const Vector2 canvas = canvas_size();
  const auto bowler = find_any<BowlerController2>();
  if (!bowler || !bowler->rightHand || !CameraController::instance) return {canvas.x / 2, canvas.y / 2, 0};
  const Vector2 hand = canvas_position(bowler->rightHand->position());
  return {hand.x, hand.y, 0};
}
void hide_bowlers_ball(bool hidden) {  // the flying ball takes its place
  if (const auto bowler = find_any<BowlerController2>(); bowler && bowler->ball) bowler->ball->activate(!hidden);
}
}  // namespace

void BallOntoPitch::enabled() {
  show(false);
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BallOntoPitch::on_both_ready});
}
void BallOntoPitch::disabled() {
  stop_routines();
  if (std::exchange(hides_bowlers_ball_, false)) hide_bowlers_ball(false);
  kill_tweens(&node());
}

void BallOntoPitch::fly_from_card(const Ref<Node>& card_ball) {
  disabled();
  LastScene::hold(true);
  both_ready_ = false;
  node().position(card_ball->position());
  node().local.scale = card_ball->local.scale;
  show(true);
  start(run_transition());
}
void BallOntoPitch::show(bool shown) {
  auto& picture = *node().get<Picture>();
  picture.color.a = shown ? 1 : 0;
  picture.touchable = shown && the_match().player_bowls();  // or a bowler could aim at a pitch that can't be seen yet
}

Routine BallOntoPitch::run_transition() {
  const Ref<Node> ball = &node();
  const Vector2 canvas = canvas_size();
  const float full_screen_scale = 1.3f * length(canvas) / node().get<Rect>()->size().x;
  move_to(ball, {canvas.x / 2, canvas.y / 2, 0}, approach_seconds).ease(Ease::out_quad).real_time();
  scale_to(ball, full_screen_scale, approach_seconds).ease(Ease::in_quad).real_time();
  spin(ball, {0, 0, -200}, 2).ease(Ease::linear).real_time();
  co_await real_seconds(approach_seconds);
  LastScene::release();

  const RealTime deadline = now().real + max_wait;
  while (!both_ready_ && now().real < deadline) co_await next_frame;
  // The ball starts slowly and hides the curtain's strips until they are gone.
  if (both_ready_) co_await real_seconds(0.1);

  play_sound("cheer");
  scale_to(ball, scale_in_hand, flight_seconds).ease(Ease::in_out_cubic).real_time();
  const Vector3 from = node().position();
  hide_bowlers_ball(hides_bowlers_ball_ = true);
  const auto elapsed_seconds = [begun = now().real] {
    return std::chrono::duration<double>(now().real - begun).count();
  };
  for (double time = 0; time < flight_seconds; time = elapsed_seconds()) {  // the bowler's hand moves meanwhile
    const float progress = float(time / flight_seconds);
    node().position(lerp(from, bowler_hand_position(), progress * progress * (3 - 2 * progress)));
    co_await next_frame;
  }
  hide_bowlers_ball(hides_bowlers_ball_ = false);
  show(false);
}

}  // namespace game
