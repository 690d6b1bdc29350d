#include "game/pitch/bowling/pitch_marker.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/event_id.hpp"
#include "game/pitch/bowling/bowling_c.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(BpDetector, volume, bowlerCursorMaterial)

namespace {
constexpr Color valid = Color::hex(0x2fd64a), forbidden = Color::hex(0xe0332a);
}

void BpDetector::enabled() {
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME,
                            {this, &BpDetector::EventBall2AnimationAtContactFrame});
  if (volume) volume->entered.while_enabled({this, &BpDetector::OnTriggerEnter});
}

void BpDetector::Init(Ref<Bowling_C> view) {
  bowling_C = view;
  if (!duplicateInstance) {
    duplicateInstance = copy(&node(), node().parent())->get<BpDetector>();
    duplicateInstance->bowling_C = view;
    duplicateInstance->volume->enable(false);
    duplicateInstance->color(valid);
    duplicateInstance->node().activate(false);
  }
  ResetToStartPosition();
  currentPos = prevPos = startPosition;
  node().activate(false);
}

void BpDetector::GetReadyForBpSelection() {
  const bool player_bowls = !the_match().player_bats();
  PrepareForBpSelection(player_bowls);
  if (player_bowls) ResetToStartPosition();
}

void BpDetector::PrepareForBpSelection(bool status) {
  userInputReceived = false;
  canDetectBounce = status;
  node().activate(status);
  color(valid);
}

void BpDetector::SetPosition(Vector3 point) {
  currentPos = point;
  node().position(point);
  if (std::exchange(userInputReceived, true)) return;
  scale_to(&node(), 4, 0.4).ease(Ease::in_out_sine).loops(2, Loop::ping_pong);
}

void BpDetector::HandleBpDetectorOnCardRelease() {
  color(valid);
  node().position(prevPos);
  if (duplicateInstance) duplicateInstance->node().activate(false);
}

void BpDetector::OnTriggerEnter(Volume& zone) {
  if (zone.node().tag == "BouncePoint" && canDetectBounce) {
    prevPos = node().position();
    color(valid);
    SendSelectedBouncePoint(zone.node().name);
    if (duplicateInstance) duplicateInstance->node().activate(false);
  } else if (zone.node().tag == "BpcDeactivator" && duplicateInstance) {
    duplicateInstance->node().position(prevPos);
    duplicateInstance->color(valid);
    duplicateInstance->node().activate(true);
    color(forbidden);
  }
}

void BpDetector::SendSelectedBouncePoint(const std::string& pitchPoint) {
  bowling_C->SetSelectedBouncePoint(pitchPoint);
}

void BpDetector::EventBall2AnimationAtContactFrame() {
  const Shot shot = the_match().shot();
  if (shot.forced_out || shot.connects) HideBpOnBattingClient();
}
void BpDetector::HideBpOnBattingClient() {
  if (duplicateInstance) duplicateInstance->node().activate(false);  // null with the swipe input
  node().activate(false);
}

}  // namespace game
