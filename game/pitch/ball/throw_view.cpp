#include "game/pitch/ball/throw_view.hpp"

#include "game/pitch/ball/throw_to_keeper.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(Ball4_C, throwDuration, ball4Ease)

void Ball4_C::Init(Ref<Ball4_M> logic, Ref<Node> ball) {
  ball4_M = logic;
  ball3 = ball;
}

int Ball4_C::GetCurrentBallCurveIndex(float distance) const {
  const auto& curves = ball4_M->ball4Curve;
  const float first = curves.at(0).sector, second = curves.at(1).sector;
  return distance < first ? 3 : distance > first && distance > second ? 2 : 1;
}

void Ball4_C::SetCurrentThrowDuration(Vector3 start, Vector3 end) {
  currentThrowDuration = throwDuration / float(GetCurrentBallCurveIndex(distance(start, end)));
}

void Ball4_C::StartBall4_Animation(const std::vector<Vector3>& path, Vector3 start_at) {
  ball3->position(start_at);
  ball4Tween = move_along(ball3, path, currentThrowDuration, {.kind = Path::straight}).ease(ball4Ease);
  start(ResetAfterBall4());
}

Routine Ball4_C::ResetAfterBall4() {
  co_await seconds(currentThrowDuration + GetResetDelay());
  if (the_match().throw_ends_ball() || the_match().practice()) the_match().end_ball();
}

float Ball4_C::GetResetDelay() const {
  auto& match = the_match();
  const bool is_short =
      match.player_bats() || match.opponent_is_bot() || !Batting_M::instance->WasDummyShotDecidedLocally();
  return is_short ? RESET_DELAY : RESET_DELAY_DEFAULT_SHOT_BOWLING_CLIENT;
}

void Ball4_C::ResetAnimOnInningsStart() { ball4Tween.kill(); }

}  // namespace game
