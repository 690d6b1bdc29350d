#include "game/pitch/ball/first_touch.hpp"

#include "engine/render/stillness.hpp"
#include "game/core/graphics.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/all_coordinates.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "game/pitch/stadium/particle_system_controller.hpp"
#include "records/match/messages.hpp"

namespace game {

Ref<BallColliderDetect>& BallColliderDetect::instance = initially();
Event<>& BallColliderDetect::OnBatsmanMissBall = initially();
Event<>& BallColliderDetect::BallHitBatCallback = initially();

SCENE_FIELDS(BallColliderDetect, ballBatCollisionDetector, shotMissDetector, bounceEffect, ballBatEffect, sixEffect,
             fourEffect, edgeEffect, soft_from_near, hard_from_near, ballBatEffectHolder)

void BallColliderDetect::enabled() {
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &BallColliderDetect::PlayParticleEffects});
  MatchCalls::speed_chosen.while_enabled({this, &BallColliderDetect::OnRecievedSpeedFactor});
  if (auto volume = node().get<Volume>()) volume->entered.while_enabled({this, &BallColliderDetect::touched});
}

void BallColliderDetect::Init() { node().parent(Ball2Controller2_C::instance->ball2, false); }

void BallColliderDetect::OnRecievedSpeedFactor(const Texts& message) {
  deliverySpeedWindow = records::Speed::trusted(message).factor;
}

void BallColliderDetect::StartIdle() {
  awaitingFirstCollision = true;
  hasBallHitBat = false;
  if (bounceEffect) bounceEffect->node().local.scale = bounceEffectScaleAtStart;
}

void BallColliderDetect::ActivateDeactivateBallBatCollider(bool status) {
  shotMissDetector->activate(!status);
  ballBatCollisionDetector->activate(status);
}

void BallColliderDetect::RepositionBallBatCollisionDetector() {
  const auto found = AllCoordinates::cpDictionary.find(AllDeliveries2::GetSelectedDelivery().GetCpNumber());
  if (found == AllCoordinates::cpDictionary.end())
    return log(Level::warning, "Ball Collider Detect,RepositionBallBatCollisionDetector, CP not found, Deliv Key - " +
                                   AllDeliveries2::GetDeliveryKey());
  const Vector3 contact = found->second.GetCorrectedCpCoordsBasedOnBatsmanType(the_match().right_handed());
  ballBatCollisionDetector->position({ballBatCollisionDetector->position().x, 0.8f, contact.z});
}

// Only the first contact with a relevant object counts.
void BallColliderDetect::touched(Volume& other) {
  const std::string& tag = other.node().tag;
  if (!awaitingFirstCollision) return;
  for (const char* passed : {"", "BouncePoint", "Pitch", "StopBall3", "BpcDeactivator"})
    if (tag == passed) return;
  awaitingFirstCollision = false;
  if (tag == "Bat") hasBallHitBat = true;
  if (tag == "ShotMiss") {
    OnBatsmanMissBall();
    play_sound(PalvSoundManager::BALL_MISS);
  }
}

// ---- effects of a hit

static void play(const std::vector<Ref<ParticleSystem>>& effect) {
  for (auto& part : effect) part->play();
}

void BallColliderDetect::play_both(const Sparks& at_contact, const Sparks& from_near) {
  play(at_contact);
  from_near_ = &from_near;
}

void BallColliderDetect::PlayParticleEffects() {
  from_near_ = nullptr;
  auto& match = the_match();
  const bool edge = match.shot().forced_out, hit = Batting_M::instance->isShotConnecting;
  if (!hit && !edge) return;
  ballBatEffectHolder->position(Ball2Controller2_C::instance->contact_point());
  if (!visual_effects()) return;
  if (edge) play(edgeEffect);
  if (!hit) return;
  const int result = match.result_to_show(), window = Batting_M::instance->selectedShotTimingWindowOnBattingClient;
  const int level = Ball3ControllerNew_M::instance->GetCharacterBall3Level();
  const bool bats = match.player_bats(), right = CharactersBattingLogic3::hasPlayedCorrectShot;

  // Freeze briefly so that players see the contact. In a match this lasts until the camera is close.
  if (!match.tutorial) hold_the_world(0.25);
  else if (window == 1 || window == 2) hold_the_world(0.08);
  if (level < 0 || level > 2 || window == 3) play_both(ballBatEffect, soft_from_near);
  else if (window == 2 && level != 1) {
    if (bats && right) play_both(fourEffect, hard_from_near);
    if (bats && result == 4) stadium_bursts();
  } else if (window == 1 || window == 2) {
    big_hit(result);
  }
  if (result == wicket && !bats) stadium_bursts();
}

// Clears the first sparks. Otherwise they would fly before the close-up shows the contact again.
void BallColliderDetect::is_seen_from_near(double until_they_meet) {
  for (auto* effect : {&ballBatEffect, &sixEffect, &fourEffect})
    for (auto& part : *effect) part->clear();
  if (visual_effects()) after(until_they_meet, {this, &BallColliderDetect::meet_again}, replace);
}
void BallColliderDetect::meet_again() {
  if (from_near_) play(*from_near_);
}

void BallColliderDetect::big_hit(int result) {
  if (!the_match().player_bats()) return play_both(ballBatEffect, soft_from_near);
  if (!CharactersBattingLogic3::hasPlayedCorrectShot) return;
  play_both(sixEffect, hard_from_near);
  if (CameraController::instance) CameraController::instance->ShakeCamera();
  if (result == 6) stadium_bursts();
}

void BallColliderDetect::stadium_bursts() {
  if (ParticleSystemController::instance) ParticleSystemController::instance->PlaySixEffect();
}

}  // namespace game
