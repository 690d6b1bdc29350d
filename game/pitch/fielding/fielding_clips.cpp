#include "game/pitch/fielding/fielding_clips.hpp"

#include "game/core/event_id.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/right_shots.hpp"
#include "game/pitch/board/ball_mood.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/trophies.hpp"
#include "game/pitch/stadium/wicket_celebration.hpp"

namespace game {

Event<>& FieldingAnimation2::OnBatsmanCatchOut = initially();

SCENE_FIELDS(FieldingAnimation2, anim, &FieldingAnimation2::ResetAtBall3EndFrame,
             &FieldingAnimation2::ResetBowlerPosition, &FieldingAnimation2::ResetBowlerFielder,
             &FieldingAnimation2::PlayActiveFielderHighFiveAnimation)

namespace {

// Slots of the figures' animators.
constexpr const char *idle_slot = "12_Idle_1", *collect_slot = "1", *reaction_slot = "0", *cheer_slot = "73";

bool is_caught(OutType out) {
  return out == OutType::OEBalloon || out == OutType::OESlips || out == OutType::Runs || out == OutType::IEBalloon;
}

// Cut-scenes use these values as degrees.
Vector3 as_vector(const Quaternion& turn) { return {turn.x, turn.y, turn.z}; }

}  // namespace

// ---- the clips

ClipPtr FielderAnimHolder::fielderAnimations(int index) { return find_clip("fielder/" + std::to_string(index)); }
ClipPtr FielderAnimHolder::fielderIdleAnimations(int index) {
  return find_clip("fielder/idle " + std::to_string(index + 1));
}
ClipPtr FielderAnimHolder::fielderWarmUp(int index) {
  return find_clip("fielder/warm up " + std::to_string(index % 3 + 1));
}
ClipPtr FielderAnimHolder::fielderGameoverCelebrations(int index) {
  return find_clip("fielder/match end " + std::to_string(index + 1));
}
ClipPtr FielderAnimHolder::fielderexitedRunHighFive(int) { return find_clip("fielder/join high five"); }
ClipPtr FielderAnimHolder::fielderStanceAnimation() { return find_clip("fielder/stance"); }
ClipPtr FielderAnimHolder::fielderClap() { return find_clip("fielder/clap"); }
ClipPtr FielderAnimHolder::fielderCelebration() { return find_clip("fielder/celebration"); }
ClipPtr FielderAnimHolder::fielderHighFive() { return find_clip("fielder/high five"); }
ClipPtr FielderAnimHolder::bowlerVictory() { return find_clip("bowler/victory"); }
ClipPtr FielderAnimHolder::bowlerDefeat() { return find_clip("bowler/defeat"); }

// ---- before the ball

void FieldingAnimation2::Init(Ref<FieldingManager_C2> view) {
  fieldingManager = view;
  reactionAnimationLength = FielderAnimHolder::fielderCelebration()->length;
}

void FieldingAnimation2::enabled() {
  // After the ball's own handler, which puts a small ball into the catcher's hand.
  the_match().while_enabled(EVENT_BALL3_ANIMATION_AT_END_FRAME, {this, &FieldingAnimation2::Ball3AtEndFrame}, 1);
}

void FieldingAnimation2::SetFielderAnimations(int clip) {
  const auto collect = FielderAnimHolder::fielderAnimations(clip);
  collectAnimationLength = collect->length;
  anim->clip(collect_slot, collect);
}

bool FieldingAnimation2::is_running_to_rope() const {
  const ClipPtr clip = anim->clip(collect_slot);
  return clip && (clip->name == "17" || clip->name == "22");
}

// Only changes the picture: the clip is as long as the original one.
void FieldingAnimation2::dive_and_miss() { anim->clip(collect_slot, find_clip("fielder/dives in vain")); }

// The same way to the ball, but without a throw, because the batters don't run. Bowler and keeper get their clip
// elsewhere.
void FieldingAnimation2::hold_ball() {
  if (fieldingManager->fielderType == FielderType::FIELDER)
    anim->clip(collect_slot, find_clip("fielder/" + anim->clip(collect_slot)->name + " keeps"));
  after(0.75 * ball3AnimationLength, {this, &FieldingAnimation2::show_joy});
}
void FieldingAnimation2::show_joy() { show_mood(false, weak_reaction); }

void FieldingAnimation2::PlayFieldersIdleAnimation(int fielder) {
  anim->speed = 0.9f + 0.01f * float(random_cosmetic(21));
  anim->clip(idle_slot, FielderAnimHolder::fielderIdleAnimations(fielder));
  anim->trigger("idle");
  fieldingManager->body().local.scale = {1, 1, 1};
}

void FieldingAnimation2::warm_up(int fielder) {
  anim->clip(idle_slot, FielderAnimHolder::fielderWarmUp(fielder));
  anim->trigger("idle");
}

void FieldingAnimation2::play_catch_and_throw() {
  anim->speed = 1;
  anim->clip(cheer_slot, find_clip("fielder/passes on"));
  anim->trigger("Cheerup");
}

void FieldingAnimation2::sigh(int variant) {
  anim->speed = 1;
  anim->clip(cheer_slot, find_clip("fielder/so near " + std::to_string(variant % 3)));
  anim->trigger("Cheerup");
}

void FieldingAnimation2::PlayFieldersStanceAnimation() {
  ResetAllTriggers();
  anim->clip(idle_slot, FielderAnimHolder::fielderStanceAnimation());
  anim->clip(collect_slot, FielderAnimHolder::fielderIdleAnimations(0));
  anim->speed = 1.5f;
  anim->trigger("idle");
}

void FieldingAnimation2::cancel_scheduled() {
  stop_routines();
  cancel_calls(this);
}

// ---- the ball is struck

void FieldingAnimation2::PlayCollectAnimation() {
  anim->speed = 1;
  TriggerCollectAnimation();
}
void FieldingAnimation2::TriggerCollectAnimation() {
  anim->trigger("collect");
  HandleOnCollectAnimation();
}
void FieldingAnimation2::TriggerReactionAnimation() {
  anim->trigger("reaction");
  HandleOnReactionAnimation();
}

void FieldingAnimation2::HandleOnCollectAnimation() {
  OnCollectStateEnters(collectAnimationLength);
  after(collectAnimationLength, {this, &FieldingAnimation2::ResetTimeScale});
  const auto& ball = Ball3ControllerNew_M::instance;
  const auto taken = ball && fieldingManager->isActive ? ball->seconds_until_taken() : std::nullopt;
  const bool slow = the_match().struck_ball().time_scale < 1;
  if (taken && slow && !the_match().tutorial)  // slow motion applies to the way to the ball only
    after(*taken, {this, &FieldingAnimation2::ResetTimeScale});
}

void FieldingAnimation2::OnCollectStateEnters(float clip_seconds) {
  if (!fieldingManager->isFielderTakesCatch) return;
  start(celebrate_after(clip_seconds));
  OnBatsmanCatchOut();
}
Routine FieldingAnimation2::celebrate_after(float delay_seconds) {
  co_await seconds(delay_seconds);
  PlayFielderCelebrationAnimation();
}

static Routine turn_body(Node* body, Quaternion to, double duration_seconds) {
  co_await animate_over(duration_seconds, [body = Ref<Node>(body), from = body->rotation(), to](double fraction) {
    body->rotation(slerp(from, to, float(fraction)));
  });
}

void FieldingAnimation2::PlayOtherFielderReactAnimation(Vector3 towards) {
  if (fieldingManager->fielderType != FielderType::FIELDER) return;
  Node& body = fieldingManager->body();
  const Vector3 direction{towards.x - body.position().x, 0, towards.z - body.position().z};
  if (length(direction) > 0.01f) start(turn_body(&body, Quaternion::look_rotation(direction), 0.5));
  anim->clip(collect_slot, FielderAnimHolder::fielderClap());
  anim->speed = 1;
  TriggerCollectAnimation();
}

void FieldingAnimation2::ResetTimeScale() {
  if (fieldingManager->isActive && time_scale() != 1) time_scale(1);
}

// ---- a catch

bool FieldingAnimation2::is_catcher() const {
  return fieldingManager->isFielderTakesCatch && fieldingManager->isActive;
}

void FieldingAnimation2::PlayFielderCelebrationAnimation(bool) {
  anim->clip(reaction_slot, find_clip("fielder/celebration goes on"));
  anim->speed = 1;
  TriggerReactionAnimation();
}

void FieldingAnimation2::HandleOnReactionAnimation() {
  if (!is_catcher()) return;
  anim->speed = 0.8f;
  OnReactionStateEnters();
  FieldingManagerNew_M::instance->DisableDummyBall();
}

void FieldingAnimation2::OnReactionStateEnters() {
  Node& body = fieldingManager->body();
  const auto out = the_match().shot().out_type;
  if (out == OutType::OESlips) {
    const auto catch_point = fieldingManager->ball3DestinationPoint;
    body.position({catch_point.x * GetBatsmantype(), body.position().y, catch_point.z});
  }
  if (!is_caught(out)) return;
  const bool innings_over = the_match().last_ball();
  const Vector3 start_rotation = as_vector(body.rotation());
  const float heading = start_rotation.y + 14;           // of the camera during the celebration
  if (!innings_over) body.euler({0, heading + 180, 0});  // the cut hides the turn to the camera
  if (!innings_over || the_match().innings() == 0)
    FieldingManagerNew_M::instance->PlayReactiveFielderHighFiveAnimation();
  if (innings_over) return;
  if (auto camera = CutSceneCameraController::instance)
    camera->PlayCameraRotationAnimation(body.position(), start_rotation, cutSceneCameraOffset, resetTimeAfterCatchOut,
                                        false, false, 50);
  gather_fielders(body.position(), heading, body.local.scale.x > 0 ? TakenSide::left : TakenSide::right);
  hold_up(Trophy::ball, fieldingManager->fielderRightHandTransform);
}

void FieldingAnimation2::Ball3AtEndFrame() {
  if (!is_catcher() || !is_caught(the_match().shot().out_type)) return;
  if (!the_match().tutorial) play_sound(PalvSoundManager::CATCH_OUT);
  play_catch_effect(fieldingManager->hand(), true);
  FieldingManagerNew_M::instance->DisableDummyBall();
  hold_up(Trophy::ball, fieldingManager->fielderRightHandTransform);
  if (the_match().last_ball()) end_ball_after(PalvenorConfig::RESET_TIME_AFTER_CATCH_OUT.seconds);
  else end_ball_after(collectAnimationLength - ball3AnimationLength + reactionAnimationLength);
}

void FieldingAnimation2::end_ball_after(double delay_seconds) {
  after(delay_seconds, {this, &FieldingAnimation2::end_ball}, replace);
}
void FieldingAnimation2::end_ball() {
  the_match().ball_ended_by = "catcher";
  the_match().end_ball();
}

void FieldingAnimation2::PlayReactiveFielder() {
  Node& body = fieldingManager->body();
  const auto catcher = FieldingManagerNew_M::instance->pActiveFielderPosition();
  body.local.scale = {catcher->local.scale.x, 1, 1};
  body.position(catcher->position());
  body.rotation(catcher->rotation());
  anim->clip(cheer_slot, FielderAnimHolder::fielderexitedRunHighFive(2));
  anim->trigger("Cheerup");
  anim->speed = 0.8f;
}

void FieldingAnimation2::PlayActiveFielderHighFiveAnimation() {
  anim->clip(cheer_slot, FielderAnimHolder::fielderHighFive());
  anim->speed = 1;
  anim->trigger("Cheerup");
}

// ---- the match is over

static void to_origin(Node& body) {
  body.position({});
  body.rotation({});  // the bowler still faces the broken wicket
  body.local.scale = {1, 1, 1};
}

void FieldingAnimation2::PlayGameoverCelebrationAnimation(int fielder) {
  anim->clip(reaction_slot, FielderAnimHolder::fielderGameoverCelebrations(fielder));
  to_origin(fieldingManager->body());
  anim->speed = 1;
  TriggerReactionAnimation();
}

void FieldingAnimation2::PlayBowlerFielderAnimation(bool hasWonMatch) {
  const bool batted = the_match().player_bats();
  const bool bowler_won = hasWonMatch != batted;
  anim->clip(reaction_slot, bowler_won ? FielderAnimHolder::bowlerVictory() : FielderAnimHolder::bowlerDefeat());
  TriggerReactionAnimation();
  anim->speed = 1;
  to_origin(fieldingManager->body());
  if (auto camera = CutSceneCameraController::instance; camera && !batted)
    camera->PlayCameraRotationAnimation(PalvenorConfig::MATCH_END_CAMERA_POSITION,
                                        PalvenorConfig::MATCH_END_CAMERA_ROTATION);
}

// ---- other functions

int FieldingAnimation2::GetBatsmantype() { return the_match().right_handed() ? -1 : 1; }

float FieldingAnimation2::GetResetDelay() const {
  const bool is_short = the_match().player_bats() || the_match().opponent_is_bot() || !the_match().shot().dummy;
  return is_short ? RESET_DELAY : RESET_DELAY_DEFAULT_SHOT_BOWLING_CLIENT;
}

void FieldingAnimation2::ResetAtBall3EndFrame() { end_ball_after(GetResetDelay()); }

void FieldingAnimation2::ResetBowlerPosition() {
  const auto& view = *fieldingManager;
  if (view.fielderType != FielderType::BOWLER || !the_match().shot().connects) return;
  if (view.canReact || (view.isActive && the_match().result() == 6)) fieldingManager->body().position({});
}

void FieldingAnimation2::ResetBowlerFielder() { fieldingManager->LookAtToWicket(); }

void FielderStateBehaviour::SetId(int character) {
  id = character;
  fielderManagerM = FieldingManagerNew_M::instance;
}

}  // namespace game
