#include "game/pitch/ball/first_touch.hpp"

#include "engine/render/frozen_picture.hpp"
#include "game/core/graphics.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/all_coordinates.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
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
  MatchEvents::speed_chosen.while_enabled({this, &BallColliderDetect::OnRecievedSpeedFactor});
  if (auto volume = node().get<Volume>()) volume->entered.while_enabled({this, &BallColliderDetect::on_touch});
}

void BallColliderDetect::Init() { node().parent(Ball2Controller2_C::instance->ball2, false); }

void BallColliderDetect::OnRecievedSpeedFactor(const Texts& message) {
  deliverySpeedWindow = records::Speed::from_trusted(message).factor;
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
void BallColliderDetect::on_touch(Volume& other) {
  const std::string& tag = other.node().tag;
  if (!awaitingFirstCollision) return;
  for (const char* ignored_tag : {"", "BouncePoint", "Pitch", "StopBall3", "BpcDeactivator"})
    if (tag == ignored_tag) return;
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

void BallColliderDetect::play_hit_effect(const Sparks& at_contact, const Sparks& close_up) {
  play(at_contact);
  close_up_effect_ = &close_up;
}

void BallColliderDetect::PlayParticleEffects() {
  close_up_effect_ = nullptr;
  auto& match = the_match();
  const bool edge = match.shot().forced_out, hit = Batting_M::instance->isShotConnecting;
  if (!hit && !edge) return;
  ballBatEffectHolder->position(Ball2Controller2_C::instance->contact_point());
  if (!has_visual_effects()) return;
  if (edge) play(edgeEffect);
  if (!hit) return;
  const int result = match.result_to_show(), window = Batting_M::instance->selectedShotTimingWindowOnBattingClient;
  const int level = Ball3ControllerNew_M::instance->GetCharacterBall3Level();
  const bool player_bats = match.player_bats(), was_right_shot = CharactersBattingLogic3::hasPlayedCorrectShot;

  using enum records::Shot::Timing;
  // Freeze briefly so that players see the contact. In a match this lasts until the camera is close.
  if (!match.tutorial) freeze_world_picture(0.25);
  else if (window == perfect || window == good) freeze_world_picture(0.08);
  if (level < 0 || level > 2 || window == ok) play_hit_effect(ballBatEffect, soft_from_near);
  else if (window == good && level != 1) {
    if (player_bats && was_right_shot) play_hit_effect(fourEffect, hard_from_near);
    if (player_bats && result == 4) play_stadium_effect();
  } else if (window == perfect || window == good) {
    show_big_hit(result);
  }
  if (result == wicket && !player_bats) play_stadium_effect();
}

// Clears the first sparks. Otherwise they would fly before the close-up shows the contact again.
void BallColliderDetect::replay_in_close_up(double seconds_to_contact) {
  for (auto* effect : {&ballBatEffect, &sixEffect, &fourEffect})
    for (auto& part : *effect) part->clear();
  if (has_visual_effects()) after(seconds_to_contact, {this, &BallColliderDetect::replay_contact_effect}, replace);
}
void BallColliderDetect::replay_contact_effect() {
  if (close_up_effect_) play(*close_up_effect_);
}

void BallColliderDetect::show_big_hit(int result) {
  if (!the_match().player_bats()) return play_hit_effect(ballBatEffect, soft_from_near);
  if (!CharactersBattingLogic3::hasPlayedCorrectShot) return;
  play_hit_effect(sixEffect, hard_from_near);
  if (CameraController::instance) CameraController::instance->ShakeCamera();
  if (result == 6) play_stadium_effect();
}

void BallColliderDetect::play_stadium_effect() {
  if (ParticleSystemController::instance) ParticleSystemController::instance->PlaySixEffect();
}

}  // namespace game
