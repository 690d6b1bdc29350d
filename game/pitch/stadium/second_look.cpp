#include "game/pitch/stadium/second_look.hpp"

#include "game/core/event_id.hpp"
#include "game/pitch/ball/stumps.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/slapstick.hpp"
#include "game/pitch/stadium/trophies.hpp"
#include "game/pitch/stadium/wicket_celebration.hpp"

namespace game {

SCENE_FIELDS(SecondLook)

void SecondLook::enabled() {
  if (the_match().tutorial) return;  // the coach explains the whole scene
  InningsGameState::enabled();
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &SecondLook::reset});
  MatchEvents::selection_started.while_enabled({this, &SecondLook::reset});
  MatchEvents::match_camera_restored.while_enabled({this, &SecondLook::show_close_up});
}

void SecondLook::OnUpdatingScores() {
  const auto& match = the_match();
  pending_close_up_ = nullptr;
  if (match.practice() || match.match_over()) return;
  const Shot shot = match.shot();
  if (DeliveryResult::pIsPlayerBowled() || (shot.forced_out && shot.onto_stumps))
    pending_close_up_ = &SecondLook::show_stumps;
  else if (!shot.connects || shot.forced_out) pending_close_up_ = &SecondLook::show_batter;
  if (pending_close_up_) CutSceneCameraController::instance->return_to_match_camera();
}
void SecondLook::show_close_up() {
  if (const auto close_up = std::exchange(pending_close_up_, nullptr)) (this->*close_up)();
}

void SecondLook::show_batter() {
  hide_advice();
  // Shows figures again that were cut off by the edge of the match camera's picture.
  CameraController::instance->end_close_view();
  const bool at_keeper = is_keeper_mishap(present_mishap());
  const Vector3 at = at_keeper ? Wicketkeeper_C::instance->anim->node().find("Hip_Root")->position()
                               : BatsmanController2::instance->batsmanHips->position();
  const float aside = at.x < 0 ? -1.f : 1.f;  // the side from which the stumps aren't between the legs
  static constexpr struct {
    float angle, height, distance, turn;
  } views[]{{30, 0.9f, 4.5f, -20}, {50, 0.9f, 4.6f, 22}, {14, 0.9f, 4.6f, -14}};  // used in turn
  const auto& view = views[close_up_count_++ % std::size(views)];
  // Sitting or lying figures are smaller, and must not be hidden by texts.
  const float sitting_depth = std::clamp(0.8f - at.y, 0.f, 0.45f);
  const float middle = at_keeper ? 0.78f : 0.68f;  // the keeper stands upright, and the runs are shown above
  if (at_keeper) BatsmanController2::instance->TurnOFFBatsman();  // the camera may be where the batter stands
  const bool is_leaving = !at_keeper && the_match().shot().forced_out;
  // Low enough to see the face below the helmet, though the head hangs.
  const float camera_height = is_leaving ? 0.4f : view.height;
  auto& camera = *CutSceneCameraController::instance;
  camera.PlayCameraRotationAnimation({at.x, middle - 1.5f * sitting_depth, at.z}, {0, 180 - view.angle * aside, 0},
                                     {0, camera_height, -view.distance}, 3, false, true, view.turn * aside);
  if (sitting_depth > 0) camera.zoom_in(view.distance, 4.6f - 2 * sitting_depth);
  if (is_leaving) {
    // The dismissed batter walks towards the camera, where the keeper holds up the ball.
    const float yaw = -view.angle * aside;
    const Vector3 from = at - Vector3{sine(yaw), 0, cosine(yaw)} * 0.7f;
    BatsmanController2::instance->walk_off_at_once({from.x, 0, from.z}, yaw - 12 * aside);
    Wicketkeeper_C::instance->TurnOFFKeeper();
    hold_up(Trophy::ball, {});  // hides the ball
  }
  // A shoulder this close to the camera would fill the screen. Fielders who celebrated are still near a dismissed
  // batter.
  const float max_offset = is_leaving ? 2.8f : 0.9f;
  for (const float fraction : {0.f, 0.5f, 1.f}) {
    const float yaw = 180 + (fraction * view.turn - view.angle) * aside;
    const Vector3 eye = at - Vector3{sine(yaw), 0, cosine(yaw)} * view.distance;
    CameraController::instance->hide_fielders_between(eye, at, max_offset);
  }
}

// Low, from behind the wicket: first the stumps are whole, with no figure in front of them or behind. Then the ball
// comes again and breaks them, while the batter walks off.
void SecondLook::show_stumps() {
  hide_advice();
  Wicketkeeper_C::instance->TurnOFFKeeper();
  const auto stumps = find_any<Stumps_C>();
  const float side = stumps->fall_side();
  const Vector3 from{0.7f * side, 0.5f, -3.4f}, middle{0, 0.72f, 0.16f};
  auto& camera = *CameraController::instance;
  camera.cut_to(from, middle, 36, 33);
  constexpr float sight_factor = 5, aside = 2.5f;  // the bowler celebrates there, facing away
  camera.hide_fielders_between(from, lerp(from, middle, sight_factor), aside);
  BatsmanController2::instance->walk_off_at_once({-1.38f * side, 0, 3.8f}, 180 - 14 * side);
  stumps->replay_fall();
  constexpr double photo_delay = 0.08;
  after(Stumps_C::replay_contact_seconds + photo_delay, {this, &SecondLook::take_photo});
}
void SecondLook::take_photo() { MatchEvents::photo_moment(); }

void SecondLook::reset() {
  cancel_calls(this);
  pending_close_up_ = nullptr;
  if (const auto& keeper = Wicketkeeper_C::instance) keeper->TurnOnKeeper();
  if (const auto& batter = BatsmanController2::instance) batter->TurnONBatsman();
}

}  // namespace game
