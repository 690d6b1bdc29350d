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
  if (the_match().tutorial) return;  // the coach explains the whole scene
  InningsGameState::enabled();
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &SecondLook::end});
  MatchCalls::selection_begins.while_enabled({this, &SecondLook::end});
  MatchCalls::match_camera_is_back.while_enabled({this, &SecondLook::look});
}

void SecondLook::OnUpdatingScores() {
  const auto& match = the_match();
  look_ = nullptr;
  if (match.practice() || match.match_over()) return;
  const Shot shot = match.shot();
  if (DeliveryResult::pIsPlayerBowled() || (shot.forced_out && shot.onto_stumps)) look_ = &SecondLook::look_at_stumps;
  else if (!shot.connects || shot.forced_out) look_ = &SecondLook::look_at_his_face;
  if (look_) CutSceneCameraController::instance->hurry_back();
}
void SecondLook::look() {
  if (const auto look = std::exchange(look_, nullptr)) (this->*look)();
}

void SecondLook::look_at_his_face() {
  clear_the_view();
  // Shows figures again that were cut off by the edge of the match camera's picture.
  CameraController::instance->end_close_view();
  const bool at_keeper = keepers(mishap());  // if the keeper had the mishap
  const Vector3 at = at_keeper ? Wicketkeeper_C::instance->anim->node().find("Hip_Root")->position()
                               : BatsmanController2::instance->batsmanHips->position();
  const float aside = at.x < 0 ? -1.f : 1.f;  // the side from which the stumps aren't between the legs
  static constexpr struct {
    float round, high, away, swing;
  } views[]{{30, 0.9f, 4.5f, -20}, {50, 0.9f, 4.6f, 22}, {14, 0.9f, 4.6f, -14}};  // used in turn
  const auto& view = views[looks_++ % std::size(views)];
  // Sitting or lying figures are smaller, and must not be hidden by texts.
  const float sits = std::clamp(0.8f - at.y, 0.f, 0.45f);
  const float middle = at_keeper ? 0.78f : 0.68f;  // the keeper stands upright, and the runs are shown above
  if (at_keeper) BatsmanController2::instance->TurnOFFBatsman();  // the camera may be where the batter stands
  const bool goes_off = !at_keeper && the_match().shot().forced_out;
  const float high = goes_off ? 0.4f : view.high;  // low enough to see the face below the helmet, though the head hangs
  auto& camera = *CutSceneCameraController::instance;
  camera.PlayCameraRotationAnimation({at.x, middle - 1.5f * sits, at.z}, {0, 180 - view.round * aside, 0},
                                     {0, high, -view.away}, 3, false, true, view.swing * aside);
  if (sits > 0) camera.close_up(view.away, 4.6f - 2 * sits);
  if (goes_off) {
    // The dismissed batter walks towards the camera, where the keeper holds up the ball.
    const float yaw = -view.round * aside;
    const Vector3 from = at - Vector3{sine(yaw), 0, cosine(yaw)} * 0.7f;
    BatsmanController2::instance->is_walking_off({from.x, 0, from.z}, yaw - 12 * aside);
    Wicketkeeper_C::instance->TurnOFFKeeper();
    hold_up(Trophy::ball, {});  // hides the ball
  }
  // A shoulder this close to the camera would fill the screen. Fielders who celebrated are still near a dismissed
  // batter.
  const float aside_of_him = goes_off ? 2.8f : 0.9f;
  for (const float part : {0.f, 0.5f, 1.f}) {
    const float yaw = 180 + (part * view.swing - view.round) * aside;
    const Vector3 eye = at - Vector3{sine(yaw), 0, cosine(yaw)} * view.away;
    CameraController::instance->make_room(eye, at, aside_of_him);
  }
}

// Low, from behind the wicket: first the stumps are whole, with no figure in front of them or behind. Then the ball
// comes again and breaks them, while the batter walks off.
void SecondLook::look_at_stumps() {
  clear_the_view();
  Wicketkeeper_C::instance->TurnOFFKeeper();
  const auto stumps = find_any<Stumps_C>();
  const float side = stumps->free_side();
  const Vector3 from{0.7f * side, 0.5f, -3.4f}, middle{0, 0.72f, 0.16f};
  auto& camera = *CameraController::instance;
  camera.cut_to(from, middle, 36, 33);
  constexpr float as_far_as_the_bowler = 5, aside = 2.5f;  // the bowler celebrates there, facing away
  camera.make_room(from, lerp(from, middle, as_far_as_the_bowler), aside);
  BatsmanController2::instance->is_walking_off({-1.38f * side, 0, 3.8f}, 180 - 14 * side);
  stumps->break_again();
  constexpr double they_fly = 0.08;
  after(Stumps_C::ball_comes_again + they_fly, {this, &SecondLook::keep_it});
}
void SecondLook::keep_it() { MatchCalls::worth_a_photo(); }

void SecondLook::end() {
  cancel_calls(this);
  look_ = nullptr;
  if (const auto& keeper = Wicketkeeper_C::instance) keeper->TurnOnKeeper();
  if (const auto& batter = BatsmanController2::instance) batter->TurnONBatsman();
}

}  // namespace game
