#include "game/pitch/bowling/bounce_ring.hpp"

#include "engine/render/mesh_renderer.hpp"
#include "game/core/event_id.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/camera_controller.hpp"

namespace game {

SCENE_FIELDS(BpLengthIndicator, bounceIndicatorRing, shine, batsmanBounceLengthDeactivationTime, shown_to_bowler,
             height)

void BpLengthIndicator::enabled() {
  InningsGameState::enabled();
  auto& match = the_match();
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &BpLengthIndicator::EventOnReceivedDeliverySelected});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &BpLengthIndicator::EventOnBall2ContactFrame});
  Powerup_C::OnSelectingPowerup.while_enabled({this, &BpLengthIndicator::OnClickPowerupButton});
}

void BpLengthIndicator::EventOnReceivedDeliverySelected() {
  if (shown_to_bowler ? !the_match().player_bowls() : !the_match().player_bats()) return;
  hasRecieved102 = hasSelectedpowerup = true;
  ShowBpLengthIndicator();
}

void BpLengthIndicator::ShowBpLengthIndicator() {
  if (!std::exchange(hasSelectedpowerup, false)) return;
  ShowBounceIndicatorRingOnBatsman(AllDeliveries2::GetLengthIndicatorBasedOnBpcLineAndLength());
}
void BpLengthIndicator::ShowBounceIndicatorRingOnBatsman(Vector3 place) {
  cancel({this, &BpLengthIndicator::HideAllIndicators});  // of the ball before
  bounceIndicatorRing->position(place + Vector3{0, height, 0});
  bounceIndicatorRing->activate(true);
  if (shine) shine->activate(bool(CameraController::instance));
  // It shrinks onto its place, and the eye follows.
  pulse_.kill();
  bounceIndicatorRing->local.scale = {3, 1, 3};
  pulse_ = scale_to(bounceIndicatorRing, {1, 1, 1}, 0.45).ease(Ease::out_back);
}

void BpLengthIndicator::HideAllIndicators() {
  bounceIndicatorRing->activate(false);
  if (shine) shine->activate(false);
}

// Half as far from the eye and half as large, it covers the ring exactly; but never the ball on its way over it.
void BpLengthIndicator::late_update() {
  if (!shine || !shine->active()) return;
  const Vector3 eye = CameraController::instance->mainCamera->node().position(), ring = bounceIndicatorRing->position();
  shine->position(lerp(eye, ring, 0.5f));
  shine->local.scale = bounceIndicatorRing->local.scale * 0.5f;
  const Vector3 ball = Ball2Controller2_C::instance->ball2->position();
  const Vector3 behind_ball = eye + (ball - eye) * ((eye.y - ring.y) / (eye.y - ball.y));
  const bool covers = std::abs(behind_ball.x - ring.x) < 0.6f && std::abs(behind_ball.z - ring.z) < 0.9f;
  shine->child(0)->get<MeshRenderer>()->own_material().color.a = covers ? 0.12f : 0.45f;
}

void BpLengthIndicator::EventOnBall2ContactFrame() {
  if (shine) shine->activate(false);
  after(batsmanBounceLengthDeactivationTime, {this, &BpLengthIndicator::HideAllIndicators}, replace);
}

void BpLengthIndicator::OnClickPowerupButton(PowerUpType kind) {
  if (kind != PowerUpType::BounceIndicator) return;
  hasSelectedpowerup = true;
  if (hasRecieved102) ShowBpLengthIndicator();
}

}  // namespace game
