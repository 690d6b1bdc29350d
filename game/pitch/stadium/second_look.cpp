#include "game/pitch/stadium/second_look.hpp"

#include "game/core/event_id.hpp"
#include "game/pitch/ball/stumps.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/slapstick.hpp"
#include "game/pitch/stadium/trophies.hpp"
#include "game/pitch/stadium/wicket_feast.hpp"

namespace game {

SCENE_FIELDS(SecondLook)

void SecondLook::enabled() {
  if (the_match().tutorial) return;  // the coach explains the whole picture
  InningsGameState::enabled();
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &SecondLook::end});
  MatchCalls::selection_begins.while_enabled({this, &SecondLook::end});
}

void SecondLook::OnUpdatingScores() {
  const auto& match = the_match();
  if (match.practice() || match.match_over()) return;
  constexpr double match_camera_is_back = 0.25;
  const Shot shot = match.shot();
  if (DeliveryResult::pIsPlayerBowled() || (shot.forced_out && shot.onto_stumps)) {
    after(0.1, {this, &SecondLook::leave_stumps}, replace);
    after(match_camera_is_back, {this, &SecondLook::look_at_stumps}, replace);
  } else if (!shot.connects || shot.forced_out)
    after(match_camera_is_back, {this, &SecondLook::look_at_his_face}, replace);
}

void SecondLook::look_at_his_face() {
  clear_the_view();
  CameraController::instance->end_close_view();  // who was cut by the match camera's edge is whole here
  const bool at_keeper = keepers(mishap());      // whoever has made a fool of himself
  const Vector3 at = at_keeper ? Wicketkeeper_C::instance->anim->node().find("Hip_Root")->position()
                               : BatsmanController2::instance->batsmanHips->position();
  const float aside = at.x < 0 ? -1.f : 1.f;  // from where the stumps stand beside him, not between his legs
  static constexpr struct {
    float round, high, away, swing;
  } views[]{{30, 1, 4.3f, -20}, {50, 1, 4.6f, 22}, {14, 1.3f, 4.5f, -14}};  // each time another one
  const auto& view = views[looks_++ % std::size(views)];
  const float sits = std::clamp(0.8f - at.y, 0.f, 0.45f);  // or lies: then he is smaller, and mustn't be hidden below
  auto& camera = *CutSceneCameraController::instance;
  camera.PlayCameraRotationAnimation({at.x, 0.6f - 1.5f * sits, at.z}, {0, 180 - view.round * aside, 0},
                                     {0, view.high, -view.away}, 3, false, true, view.swing * aside);
  if (sits > 0) camera.close_up(view.away, 4.6f - 2 * sits);
  // He holds up the ball where the camera stands.
  if (!at_keeper && the_match().shot().forced_out) {
    Wicketkeeper_C::instance->TurnOFFKeeper();
    hold_up(Trophy::ball, {});  // nobody does
  }
  constexpr float shoulder = 0.9f;  // so near the lens it would fill the picture
  for (const float part : {0.f, 0.5f, 1.f}) {
    const float yaw = 180 + (part * view.swing - view.round) * aside;
    const Vector3 eye = at - Vector3{sine(yaw), 0, cosine(yaw)} * view.away;
    CameraController::instance->make_room(eye, at, shoulder);
  }
}

// He has gone off through the others' joy. Now one sees him go from his stumps.
void SecondLook::leave_stumps() {
  const float side = float(CameraController::GetSign());
  if (const auto& batter = BatsmanController2::instance; batter->anim->in("Leaves"))
    batter->walk_off({0.7f * side, 0, 0.6f}, 10 * side);
}

// From behind the wicket, low: the stumps fly once more, towards who looks on, and behind them stands who is out. A
// keeper who stands up to a spinner would hang before the camera.
void SecondLook::look_at_stumps() {
  clear_the_view();
  Wicketkeeper_C::instance->TurnOFFKeeper();
  const float side = float(CameraController::GetSign());
  const float his = BatsmanController2::instance->batsmanHips->position().x;  // with him and stumps beside the middle
  CameraController::instance->cut_to({1.5f * side, 0.6f, -4.3f}, {0.5f * his, 1.2f, 0.4f}, 60, 44);
  find_any<Stumps_C>()->break_again();
}

void SecondLook::end() {
  cancel_calls(this);
  if (const auto& keeper = Wicketkeeper_C::instance) keeper->TurnOnKeeper();
}

}  // namespace game
