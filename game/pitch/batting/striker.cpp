#include "game/pitch/batting/striker.hpp"

#include <array>

#include "game/core/event_bus.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/ball/struck_ball_view.hpp"
#include "game/pitch/ball/struck_clips.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/crease.hpp"
#include "game/pitch/batting/shot_clips.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/batting/timing_windows.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/fielding_clips.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/slapstick.hpp"
#include "records/match/messages.hpp"

namespace game {

Ref<BatsmanController2>& BatsmanController2::instance = initially();
Event<>& BatsmanController2::OnPlayerMovementComplete = initially();

SCENE_FIELDS(BatsmanController2, anim, animBat, animHelmet, batsmanHips, playerIndicatorParent, run,
             &BatsmanController2::DeterminePlayerIndicator, &BatsmanController2::PrepareForNewDelivery,
             &BatsmanController2::OnCutSceneCameraAnimationCompleted)

using BattingLogic = CharactersBattingLogic3;

constexpr float normalizedRecheckPoint = 0.1f;     // fraction of the stroke
constexpr float totalResetTimeAfterBolwed = 3.3f;  // seconds until the ball ends

void BatsmanController2::enabled() {
  auto& match = the_match();
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &BatsmanController2::store_last_ball}, 1);
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &BatsmanController2::end_gesture});
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &BatsmanController2::lift_bat});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME,
                      {this, &BatsmanController2::EventBall2AnimationAtStumpsFrame});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &BatsmanController2::on_ball_missed});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BatsmanController2::EventReceivedBothReadyDelivery});
  PalvEventHandler::while_enabled(EVENT_ON_MOVE_PLAYER_TO_LEFT, {this, &BatsmanController2::EventOnMovePlayerToLeft});
  PalvEventHandler::while_enabled(EVENT_ON_MOVE_PLAYER_TO_RIGHT, {this, &BatsmanController2::EventOnMovePlayerToRight});
  PalvEventHandler::while_enabled(OnBATSMANPOSITION_RECIEVED,
                                  {this, &BatsmanController2::EventOnBatsmanPositionRecieved});
  run->home.while_enabled({this, &BatsmanController2::OnRunComplete});
  Ball3Controller_C::onForcedOut.while_enabled({this, &BatsmanController2::play_out_reaction});
  FieldingAnimation2::OnBatsmanCatchOut.while_enabled({this, &BatsmanController2::OnBatsmanCatchOut});
  MatchEvents::selection_started.while_enabled({this, &BatsmanController2::ResetToIdleAnimation});
  MatchEvents::celebration_started.while_enabled({this, &BatsmanController2::PlayMatchEndGameAnimation});
}

void BatsmanController2::Init() {
  for (auto& hook : anim->hooks<BatsmanStateBehaviour>()) hook->Init(this);
  indicator = find_any<PlayerIndicator>();
  startPosition = node().position();
  if (batsmanHips) batsmanHipsPositionOnStart = batsmanHips->local;
}

// Body and bat always play the same state.
void BatsmanController2::play(std::string_view trigger, float speed) {
  if (!anim || !animBat) return;
  set_speed(speed);
  anim->trigger(trigger);
  animBat->trigger(trigger);
}

void BatsmanController2::set_clips(std::string_view slot, const std::string& clip) {
  anim->clip(slot, find_clip("batsman/" + clip));
  animBat->clip(slot, find_clip("bat/" + clip));
}

void BatsmanController2::set_speed(float speed) {
  if (anim && animBat) anim->speed = animBat->speed = speed;
}

void BatsmanController2::face_bowler() { node().local.scale = {the_match().right_handed() ? 1.f : -1.f, 1, 1}; }

// ---- the stroke

int BatsmanController2::GetSelectedTimingWindow() const {
  const bool is_super_shot = BattingLogic::currentTimingWindowLevel == super_shot_level;
  return timingWindowIndex == records::Shot::too_early && is_super_shot ? records::Shot::perfect : timingWindowIndex;
}

void BatsmanController2::SetSelectedShotTimingWindow(bool dummy, float swipe_time, float) {
  auto& ball = *Ball2Controller2_C::instance;
  if (dummy) timingWindowIndex = records::Shot::ok;
  ball.SetTimingWindowNormalizedElapsedTime(dummy ? 1 : ball.GetNormalizedElapsedTime() - swipe_time);
}

void BatsmanController2::set_timing_from_ball() {
  const TimingBar bar = the_match().meter_bounds(BattingLogic::currentTimingWindowLevel);
  timingWindowIndex = shot_window(bar_window(bar, Ball2Controller2_C::instance->GetNormalizedElapsedTime()));
}

OutType BatsmanController2::GetOutType() const {
  const int scripted = the_match().scripted_out();
  return scripted == -1 ? BattingLogic::currentOutType : OutType(scripted);
}

ShotClip BatsmanController2::stroke() const {
  const auto& batting = *Batting_M::instance;
  const DeliveryLogicAsset2 ball = AllDeliveries2::GetSelectedDelivery();
  const int line = batting.correctedCpLine != out_of_reach ? batting.correctedCpLine : ball.GetCorrectedCpLine();
  if (!batting.isShotConnecting) return ShotClip::at(BattingLogic::GetMissedShotIndex(line, ball.GetRawCpLength()));
  return {line, ball.GetCorrectedCpLength(), shotSectorIndex, GetShotValueByBall3Level()};
}

int BatsmanController2::GetShotValueByBall3Level() const {
  auto& match = the_match();
  return shot_value({GetOutType(), !match.player_bats() && BattingLogic::isplayingDummyShot && match.opponent_is_bot(),
                     timingWindowIndex, BattingLogic::currentTimingWindowLevel,
                     CharacterSystem4_Data::GetCharacterBall3Level(match.striker())});
}

void BatsmanController2::AssignCorrectShot() { set_stroke_clips(stroke().index()); }

void BatsmanController2::set_stroke_clips(int clip) {
  anim->clip(STATE_SHOT, batsmanAnimHolder.GetBatsmanShotAnimations(clip));
  animBat->clip(STATE_SHOT, batsmanAnimHolder.GetBatShotAnimations(clip));
}

void BatsmanController2::PlayBatsmanShotAnimation(int sector, int window) {
  if (!anim || !animBat) return;
  cancel({this, &BatsmanController2::ResetToIdleAnimation});  // scheduled after a wrong stroke at the same ball
  shotSectorIndex = sector;
  timingWindowIndex = window;
  AssignCorrectShot();
  batsmanFrameRationValue = contact_fraction(GetShotValueByBall3Level());
  play("Shot", GetBatsmanSpeed(1, 1000));
  recheckBatsmanSpeed = true;
}

// The speed at which the bat meets the ball in time. For misses it is limited so that the swing looks natural.
float BatsmanController2::GetBatsmanSpeed(float default_speed, float max_speed) const {
  const float seconds_left = Ball2Controller2_C::instance->GetTimeTillContactPoint();
  float speed = default_speed;
  if (seconds_left > 0 && batsmanFrameRationValue > 0)
    speed = std::min(batsmanFrameRationValue * anim->clip(STATE_SHOT)->length / seconds_left, max_speed);
  return Batting_M::instance->isShotConnecting ? speed : std::clamp(speed, 0.5f, 4.f);
}

void BatsmanController2::update() {
  if (batsmanHips && anim->is_in("Shot")) stroke_end_position_ = batsmanHips->position();
  if (!recheckBatsmanSpeed || !anim || !anim->is_in("Shot")) return;
  const float fraction = anim->progress();
  if (fraction < normalizedRecheckPoint || fraction <= batsmanFrameRationValue || batsmanFrameRationValue < 0) return;
  recheckBatsmanSpeed = false;
  set_speed(std::max(0.5f, GetBatsmanSpeed(anim->speed, 2)));
}

void BatsmanController2::PlayBatsmanMissShotAnimation() {
  miss_count_ = (miss_count_ + 1) % 3;
  set_clips("missed", miss_count_ ? "missed " + std::to_string(miss_count_) : "missed");
  play("ShotMiss");
}

void BatsmanController2::PlayBatsmanShotAnimationForIntro(int sector) {
  constexpr std::array battingIntroSectorBasedAnimIndex{480, 684, 609, 532, 377, 261, 304, 309, 112, 76};
  set_stroke_clips(battingIntroSectorBasedAnimIndex.at(std::size_t(sector)));
  recheckBatsmanSpeed = false;  // there is no ball
  play_sound(PalvSoundManager::ONBOARDING_BAT_SWOOSH);
  play("Shot");
}

void BatsmanController2::PlayBatsmanShotAnimationForTimmingIntro(int sector) {
  shotSectorIndex = sector;
  ResetAnimOnTimingIntroBatting();
  AssignCorrectShot();
  constexpr float speed = 2;
  play("Shot", speed);
  after(anim->clip(STATE_SHOT)->length / speed, {this, &BatsmanController2::ResetToIdleAnimation}, replace);
}

// ---- runs

void BatsmanController2::AssignRunningEndPositionDependsOnBowlerRP() {
  const bool left = the_match().bowler_is_left();
  strikerStartPoint = left ? PalvenorConfig::STRIKER_RUN_START_POINT : PalvenorConfig::NONSTRIKER_RUN_END_POINT;
  StrikerEndPoint = left ? PalvenorConfig::STRIKER_RUN_END_POINT : PalvenorConfig::NONSTRIKER_RUN_START_POINT;
}

void BatsmanController2::CheckForShotFollowAnimation(int result) {
  deliveryResult = result;
  if (result != wicket) canStartRun = result >= 1 && result <= 3;
  std::string ending_clip = result == 0 ? "no run" : "return";
  if (result == 4 || result == 6) {
    constexpr std::array celebrations{"revels", "revels 1", "revels 2", "revels 3"};
    ending_clip = celebrations.at(std::size_t(boundary_count_++) % celebrations.size());
  }
  set_clips("return", ending_clip);
}

void BatsmanController2::PLayRunningAnimation() {
  if (canStartRun) {
    run->prepare(the_match().striker(), deliveryResult, strikerStartPoint, StrikerEndPoint);
    const bool slides = is_thrown_at_stumps(deliveryResult, Ball3AnimManager::Instance->run_variant);
    set_clips("run home", slides ? "dives home" : "run home");
    set_clips("run completed", slides ? "slides home" : "run completed");
    const bool single = deliveryResult == 1;  // too little for a celebration
    set_clips("made it", slides   ? (single ? "gets up and nods" : "gets up")
                         : single ? std::array{"nods", "nods 1", "nods 2"}.at(std::size_t(single_count_++ % 3))
                                  : "made it");
    play("CanRunStart");
  } else if (deliveryResult != wicket) {
    set_speed(1);  // the stroke ends at normal speed
  }
}

// The striker stays here until the next ball; a camera cut hides the return of both batters. In a lesson the striker
// listens to the coach.
void BatsmanController2::OnRunComplete() {
  if (the_match().tutorial) {
    ResetAnimOnTimingIntroBatting();
    face_bowler();
    set_clips("waits", "listens");
    return play("Waits");
  }
  reset_run();
  play("MadeIt");
}

void BatsmanController2::reset_run() {
  run->stop();
  deliveryResult = -1;
  canStartRun = false;
}

void BatsmanController2::ResetToIdleAnimation() {
  ResetAnimOnTimingIntroBatting();
  play("Idle");
  face_bowler();
}

void BatsmanController2::ResetAnimOnTimingIntroBatting() {
  cancel({this, &BatsmanController2::ResetToIdleAnimation});
  reset_run();
  step_tween.kill();
  recheckBatsmanSpeed = false;
  if (anim) anim->clear_triggers();
  if (animBat) animBat->clear_triggers();
  stroke_end_position_.reset();
  node().position(startPosition);
  node().rotation({});
  if (batsmanHips) batsmanHips->local = batsmanHipsPositionOnStart;
}

// ---- steps across the crease: the figure may be mirrored, so the clips have the opposite names

void BatsmanController2::step_to(int position, bool left) {
  step_tween =
      move_to(&node(), {crease_x(position, the_match().right_handed()), 0, 0}, playerMovementAnimduration, x_axis)
          .then([] { OnPlayerMovementComplete(); });
  play(left ? "MoveRight" : "MoveLeft");
}

void BatsmanController2::EventOnMovePlayerToLeft(const int& position) { step_to(position, true); }
void BatsmanController2::EventOnMovePlayerToRight(const int& position) { step_to(position, false); }

void BatsmanController2::EventOnBatsmanPositionRecieved(const int& position) {
  if (position < 0 || position >= crease_positions)
    return log(Level::warning, "There is no crease position " + std::to_string(position));
  step_to(position, the_match().right_handed() ? position > currentPositionIndexForBowler
                                               : position < currentPositionIndexForBowler);
  currentPositionIndexForBowler = position;
}

void BatsmanController2::UpdateBatsmanPosition(int position) {
  Vector3 new_position = node().position();
  new_position.x = crease_x(position, the_match().right_handed());
  node().position(new_position);
}

void BatsmanController2::EventReceivedBothReadyDelivery() {
  currentPositionIndexForBowler = 0;
  constexpr double photo_shrink_seconds = 0.5;
  after(photo_shrink_seconds, {this, &BatsmanController2::play_gesture}, replace);
  // Cancel what the last ball has left.
  cancel({this, &BatsmanController2::ResetAfterBowled});
  cancel({this, &BatsmanController2::play_out_reaction});
  cancel({this, &BatsmanController2::play_walk_off});
  cancel({this, &BatsmanController2::play_mishap});
}

// ---- during the bowler's way back

void BatsmanController2::store_last_ball() { last_ball_ = {the_match().striker(), the_match().result_to_show()}; }

void BatsmanController2::play_gesture() {
  const auto& match = the_match();
  const auto [last_striker, result] = last_ball_;
  const bool boundary = result == 4 || result == 6;
  if (match.tutorial || last_striker != match.striker() || !match.balls_of_innings() || !anim->is_in("Idle")) return;
  if (!boundary && result) return;
  set_clips("waits", boundary ? "calls his shot" : "pats the pitch");
  play("Waits");
}
Vector3 BatsmanController2::show_joy() {
  const Vector3 position = stand_beside_stumps();
  return play("Rejoices"), position;
}
Vector3 BatsmanController2::show_disappointment() {
  const Vector3 position = stand_beside_stumps();
  set_clips("reaction", "sulks");
  return play("Reaction"), position;
}
Vector3 BatsmanController2::stand_beside_stumps() {
  constexpr float max_x = -0.75f;  // otherwise the stumps are visible between the legs
  Vector3 position = batsmanHips->position();
  position.x = std::min(position.x, max_x);
  node().position({position.x, node().position().y, position.z});
  return position;
}
void BatsmanController2::lift_bat() {
  if (anim && anim->is_in("Idle")) play("Ready");
}
void BatsmanController2::end_gesture() {
  cancel({this, &BatsmanController2::play_gesture});
  if (anim->is_in("Waits")) play("Idle");
}

// ---- being out, and the end of the match

void BatsmanController2::play_out_reaction() {
  const std::string clip = is_awaiting_ball() ? "bowled in his stance" : "out";
  set_clips("reaction", clip);
  play("Reaction");
}

void BatsmanController2::place_figure(Vector3 from, float yaw) {
  stroke_end_position_.reset();
  node().position(from);
  node().euler({0, yaw, 0});
}
void BatsmanController2::walk_off_at_once(Vector3 from, float yaw) {
  place_figure(from, yaw);
  play_walk_off();
}
void BatsmanController2::walk_off(Vector3 from, float yaw) {
  place_figure(from, yaw);
  // The event for the dismissal arrives in the same frame and must start its reaction first.
  after(0.05, {this, &BatsmanController2::play_walk_off});
}
void BatsmanController2::play_walk_off() { play("Leaves"); }

// After a stroke its own clip shows the reaction, unless there is a mishap.
void BatsmanController2::on_ball_missed() {
  const Mishap kind = present_mishap();
  if (kind != Mishap::none && !is_keeper_mishap(kind))
    return after(batter_reaction_delay(), {this, &BatsmanController2::play_mishap}, replace);
  if (!the_match().tutorial && is_awaiting_ball()) play("LetsPass");
}
double BatsmanController2::seconds_until_bat_passed() const {
  if (!anim->is_in("Shot") || anim->speed <= 0) return 0;
  constexpr float follow_through = 0.1f;
  const float fraction_left = batsmanFrameRationValue + follow_through - anim->progress();
  return std::max(0.f, fraction_left * anim->clip()->length / anim->speed);
}
void BatsmanController2::play_mishap() {
  const Mishap kind = present_mishap();
  set_clips("mishap", kind == Mishap::batter_spins       ? "whirls"
                      : kind == Mishap::batter_loses_bat ? "loses his bat"
                                                         : "is pecked");
  anim->clear_triggers();
  animBat->clear_triggers();  // the mishap interrupts the stroke
  stroke_end_position_ = batsmanHips->position();
  play("Mishap");
}

void BatsmanController2::EventBall2AnimationAtStumpsFrame() {
  play_out_reaction();
  auto& match = the_match();
  if (AllDeliveries2::GetStumpIndexBasedOnBatsmanType(match.right_handed()) == -1) return;
  // In a lesson the innings ends after the ball, so the usual time applies.
  const bool ends_innings = !match.tutorial && DeliveryResult::pIsPlayerBowled() && match.last_ball();
  after(ends_innings ? PalvenorConfig::RESET_TIME_AFTER_CATCH_OUT.seconds : totalResetTimeAfterBolwed,
        {this, &BatsmanController2::ResetAfterBowled});
}

void BatsmanController2::ResetAfterBowled() {
  the_match().ball_ended_by = "batsman";
  the_match().end_ball();
}

void BatsmanController2::OnBatsmanCatchOut() {
  after(0.7 * FieldingManagerNew_M::instance->activeFielderCollectAnimationLength,
        {this, &BatsmanController2::play_out_reaction});
}

void BatsmanController2::PlayMatchEndGameAnimation(bool won) {
  auto& match = the_match();
  reset_run();
  node().local.scale = {1, 1, 1};
  node().rotation({});
  if (match.fielders_celebrate(won)) return node().activate(false);
  const bool batting_side_won = won == match.player_bats();
  node().position(batting_side_won ? Vector3{1.5f, 0, 4} : Vector3());
  anim->clip(STATE_VICTORY,
             batting_side_won ? batsmanAnimHolder.GetBatsmanVictoryAnim() : batsmanAnimHolder.GetBatsmanDefeatAnim());
  animBat->clip(STATE_VICTORY,
                batting_side_won ? batsmanAnimHolder.GetBatVictoryAnim() : batsmanAnimHolder.GetBatDefeatAnim());
  if (batting_side_won && animHelmet) animHelmet->trigger("HelmetCelebration");
  play("Celebration");
}

// ---- events of the body's animator

void BatsmanController2::OnStateEnter(Animator&, const StateInfo& state, int) {
  run->on_enter(state);
  if (state.name == "RunStart") {
    if (NonStrikerController::instance) NonStrikerController::instance->PlayShotToRunAnimation();
  } else if (state.name == "Reaction") {
    if (!the_match().player_bats()) play_sound(PalvSoundManager::CROWD_REACT_ON6);
  } else if (state.name == "Return" || state.name == "Missed") {
    set_speed(1);
  } else if (state.name == "Mishap") {
    stand_at_stroke_end();  // or, without a stroke, where the striker stood
  } else if (state.name == "Celebration" && the_match().player_bats() && CutSceneCameraController::instance) {
    CutSceneCameraController::instance->PlayCameraRotationAnimation(PalvenorConfig::MATCH_END_CAMERA_POSITION,
                                                                    PalvenorConfig::MATCH_END_CAMERA_ROTATION);
  }
}

void BatsmanController2::stand_at_stroke_end() {
  if (!stroke_end_position_) return;
  node().position({stroke_end_position_->x, node().position().y, stroke_end_position_->z});
  stroke_end_position_.reset();
}

void BatsmanController2::OnStateExit(Animator&, const StateInfo& state, int) {
  run->on_exit(state);
  if (state.name == "Shot") stand_at_stroke_end();
}

void BatsmanController2::DeterminePlayerIndicator() {
  if (the_match().player_bats() && indicator)
    indicator->ShowPlayerIndicator(playerIndicatorParent, Batting_M::instance->isPlayerBatting);
}
void BatsmanController2::PrepareForNewDelivery() {
  if (indicator) indicator->PrepareForNewDelivery();
}
void BatsmanController2::StopIndicatorAnimation() {
  if (indicator) indicator->StopIndicatorAnimation();
}

// ---- the clips

ClipPtr BatsmanAnimHolder::GetBatsmanShotAnimations(int index) const {
  return find_clip("batsman/shot " + std::to_string(index));
}
ClipPtr BatsmanAnimHolder::GetBatShotAnimations(int index) const {
  return find_clip("bat/shot " + std::to_string(index));
}
ClipPtr BatsmanAnimHolder::GetBatsmanVictoryAnim() const { return find_clip("batsman/victory"); }
ClipPtr BatsmanAnimHolder::GetBatsmanDefeatAnim() const { return find_clip("batsman/defeat"); }
ClipPtr BatsmanAnimHolder::GetBatVictoryAnim() const { return find_clip("bat/victory"); }
ClipPtr BatsmanAnimHolder::GetBatDefeatAnim() const { return find_clip("bat/defeat"); }

}  // namespace game
