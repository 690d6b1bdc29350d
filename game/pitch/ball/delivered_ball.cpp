#include "game/pitch/ball/delivered_ball.hpp"

#include "game/core/game_constants.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/pitch/ball/delivered_flights.hpp"
#include "game/pitch/batting/timing_windows.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "records/match/messages.hpp"

namespace game {

Ref<Ball2Controller2_C>& Ball2Controller2_C::instance = initially();

SCENE_FIELDS(Ball2Controller2_C, ball2Anim, ball2, ball2Trail, ball2Material, normalBall, superBall)
SCENE_FIELDS(Ball2AnimEvents, &Ball2AnimEvents::AtContactFrame, &Ball2AnimEvents::AtStumpFrame,
             &Ball2AnimEvents::AtKeeperFrame)

// ---- flights as clips

namespace {

constexpr const char* flight_slot = "0_1_17";  // slot of the animator; takes the clip of each delivery

ClipPtr flight_clip(const Ball2Flight& flight) {
  const std::vector<ClipEvent> events{{float(Ball2Flight::contact_frame), "AtContactFrame", ""},
                                      {float(flight.stumps_frame), "AtStumpFrame", ""},
                                      {float(flight.keeper_frame), "AtKeeperFrame", ""}};
  return moving_clip(flight.key, Ball2Flight::frame_count, events, "", [&flight](float seconds) {
    Placement placement;
    placement.position = flight.at(seconds * Ball2Flight::frame_rate);
    placement.rotation = Quaternion::from_euler({-seconds * 1500, 0, 0});
    return placement;
  });
}

const bool flight_clips_registered = register_clip_bank("ball2", [](std::string_view key) -> ClipPtr {
  const auto found = Ball2Data::asset().animIndex.find(std::string(key));
  return found == Ball2Data::asset().animIndex.end() ? nullptr : DelivAnimHolder().clip(found->second);
});

}  // namespace

ClipPtr DelivAnimHolder::clip(int index) const {
  static std::vector<ClipPtr> clips(Ball2Data::asset().flights.size());
  auto& clip = clips.at(index);
  if (!clip) clip = flight_clip(Ball2Data::asset().flights[index]);
  return clip;
}

// ---- the ball

void Ball2Controller2_C::enabled() {
  auto& match = the_match();
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &Ball2Controller2_C::EventOnReceivedDeliverySelected});
  MatchEvents::speed_chosen.while_enabled({this, &Ball2Controller2_C::ReceivedSpeedFactorSelected});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME,
                      {this, &Ball2Controller2_C::EventBall2AnimationAtContactFrame});
}

void Ball2Controller2_C::Init() { UnhideBall(false); }

void Ball2Controller2_C::GetReadyForBpSelection() {
  node().local.scale = {the_match().right_handed() ? 1.f : -1.f, 1, 1};  // all flights are stored for right-handers
  ResetToIdle();
}

void Ball2Controller2_C::ResetToIdle() {
  UnhideBall(false);
  EnableTrail(false);
  ball2Anim->speed = resetSpeedSpin;
  paused_speed_ = 0;
  ball2->position({1, 1, 1});
}

void Ball2Controller2_C::EventOnReceivedDeliverySelected(const Payload& message) {
  SetPlayerInputs();
  SetBall2TextureOnBattingClient(message);
}

void Ball2Controller2_C::SetPlayerInputs() {
  AssignDeliveryAnimation();
  SetDelivSpeedBasedOnDeliveryType();
}

void Ball2Controller2_C::AssignDeliveryAnimation() {
  const std::string key = AllDeliveries2::GetDt_Rp_LineLength();
  log("DataManager,AssignDeliveryAnimation: " + key);
  auto& flights = Ball2Data::asset().animIndex;
  auto found = flights.find(key);
  if (found == flights.end()) {  // the ball must still be bowled
    log(Level::warning, "Ball2Controller2, no flight " + key);
    found = flights.find(flight_slot);
  }
  ball2Anim->clip(flight_slot, delivAnimHolderMaster.clip(found->second));
}

// Add the bowler's own quickness before the start, so that all listeners to the release read the final time.
void Ball2Controller2_C::SetDelivSpeedBasedOnDeliveryType() {
  const int type = AllDeliveries2::GetDeliveryType();
  currentSpeed = is_spin(type)                 ? resetSpeedSpin * 1.3f
                 : DeliveryType::is_fast(type) ? resetSpeedFast * 1.2f
                                               : resetSpeedMedium * 1.2f;
  ball2Anim->speed = currentSpeed + the_match().bowler_speed_bonus();
}

void Ball2Controller2_C::ReceivedSpeedFactorSelected(const Texts& message) {
  SetDeliveryDuration(records::Speed::from_trusted(message).factor);
}

void Ball2Controller2_C::SetDeliveryDuration(int speedFactorWindow) {
  log("Ball2Controller_C, SetDeliveryDuration, deliverySpeedWindow - " + std::to_string(speedFactorWindow));
  ball2Anim->speed = currentSpeed + the_match().bowler_speed_bonus();
  if (speedFactorWindow == records::Speed::perfect) EnableTrail(true);
}

void Ball2Controller2_C::PlayDeliveryAnimation(Vector3 hand) {
  ball2->local.position = hand;
  UnhideBall(true);
  ball2Anim->trigger("Deliver");
  at_release();
}

void Ball2Controller2_C::EnableTrail(bool status) {
  if (!ball2Trail) return;
  ball2Trail->clear();
  ball2Trail->enable(status);
}

// ---- appearance

void Ball2Controller2_C::SetBall2Texture() {
  const bool super = std::exchange(PalvenorConfig::CAN_THROW_SUPER_BALL, false);
  if (!ball2Material) return;
  ball2Material->mesh.name = super ? superBall : normalBall;
  ball2Material->material = material(ball2Material->mesh.name);
}

void Ball2Controller2_C::SetBall2TextureOnBattingClient(const Texts& message) {
  auto& match = the_match();
  const bool super = records::Delivery::from_trusted(message).super_ball;
  if (!super || !match.player_bats() || match.practice() || match.tutorial || match.beginner_match()) return;
  log("Ball2Controller2_C, Super Ball Received : 1");
  show_super_ball();
}

void Ball2Controller2_C::show_super_ball() {
  PalvenorConfig::CAN_THROW_SUPER_BALL = true;
  SetBall2Texture();
}

// ---- times

float Ball2Controller2_C::GetNormalizedElapsedTime() const {
  const float fraction = ball2Anim->progress() * float(totalFrameNumber) / float(contactFrameNumber);
  if (fraction < 1) return fraction;
  log(Level::warning, "Ball2Controller2,GetNormalizedElapsedTime: normalizedElapsedTime > 1  *INVESTIGATE*");
  return 0.95f;
}

float Ball2Controller2_C::GetTotalTimeTillCp() const {
  return contactFrameDuration / (paused_speed_ > 0 ? paused_speed_ : ball2Anim->speed);
}

Vector3 Ball2Controller2_C::contact_point() const {
  const auto flight = ball2Anim->clip(flight_slot);
  if (!flight) return ball2->position();
  Placement ball[1];
  flight->pose(float(Ball2Flight::contact_frame) / Ball2Flight::frame_rate, ball);
  return node().matrix().point(ball[0].position);
}

float Ball2Controller2_C::GetAdjustedContactToKeeperFrameDuration() {
  contactToKeeperFrameDuration = the_match().bowler_spins() ? 0.1f : 0.7f;
  return contactToKeeperFrameDuration / currentSpeed;
}

void Ball2Controller2_C::pause() {
  if (paused_speed_ == 0) paused_speed_ = std::exchange(ball2Anim->speed, 0.f);
}
void Ball2Controller2_C::resume() {
  if (paused_speed_ > 0) ball2Anim->speed = std::exchange(paused_speed_, 0.f);
}

// ---- frames

void Ball2Controller2_C::AtContactFrame() { the_match().raise(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME); }

void Ball2Controller2_C::EventBall2AnimationAtContactFrame() {
  const Shot shot = the_match().shot();
  if (!shot.connects && !shot.forced_out) return;
  log("Ball2Controller2_C,Ball has hit Bat");
  UnhideBall(false);
}

void Ball2Controller2_C::AtStumpFrame() {
  at_stumps();
  const Shot shot = the_match().shot();
  // Bowler, batter, fielders and sounds treat this event as a wicket, so a struck ball must not raise it.
  if (AllDeliveries2::GetStumpIndex() == -1 || shot.connects || shot.forced_out) return;
  after(0.06, {this, &Ball2Controller2_C::hide});
  the_match().raise(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME);
  log("Ball2Controller2_C, AtStumpFrame");
}

void Ball2Controller2_C::AtKeeperFrame() {
  PalvEventHandler::TriggerEvent(the_match().event(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME));
  UnhideBall(false);
}

}  // namespace game
