#include "game/pitch/batting/striker.hpp"

#include <array>

#include "game/core/event_bus.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/fatigue_costs.hpp"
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
#include "game/pitch/board/ball_mood.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_clips.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"
#include "game/pitch/stadium/earned_runs.hpp"
#include "game/pitch/stadium/slapstick.hpp"

namespace game {

Ref<BatsmanController2>& BatsmanController2::instance = initially();
Event<>& BatsmanController2::OnPlayerMovementComplete = initially();

SCENE_FIELDS(BatsmanController2, anim, animBat, animHelmet, batsmanHips, playerIndicatorParent,
             &BatsmanController2::DeterminePlayerIndicator, &BatsmanController2::PrepareForNewDelivery,
             &BatsmanController2::OnCutSceneCameraAnimationCompleted)

using Judge = CharactersBattingLogic3;

constexpr float normalizedRecheckPoint = 0.1f;     // fraction of the stroke
constexpr float totalResetTimeAfterBolwed = 3.3f;  // seconds until the ball ends
constexpr float reach_out_time = 0.5f;             // seconds in which the striker reaches out with the bat

static void put_clip(const Ref<Animator>& body, const Ref<Animator>& bat, std::string_view slot,
                     const std::string& clip, const std::string& bank = "batsman", const std::string& bats = "bat") {
  body->clip(slot, find_clip(bank + "/" + clip)), bat->clip(slot, find_clip(bats + "/" + clip));
}

void BatsmanController2::enabled() {
  auto& match = the_match();
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &BatsmanController2::remember_ball}, 1);
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &BatsmanController2::is_ready});
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &BatsmanController2::lift_bat});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME,
                      {this, &BatsmanController2::EventBall2AnimationAtStumpsFrame});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &BatsmanController2::ball_is_missed});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BatsmanController2::EventReceivedBothReadyDelivery});
  PalvEventHandler::while_enabled(EVENT_ON_MOVE_PLAYER_TO_LEFT, {this, &BatsmanController2::EventOnMovePlayerToLeft});
  PalvEventHandler::while_enabled(EVENT_ON_MOVE_PLAYER_TO_RIGHT, {this, &BatsmanController2::EventOnMovePlayerToRight});
  PalvEventHandler::while_enabled(OnBATSMANPOSITION_RECIEVED,
                                  {this, &BatsmanController2::EventOnBatsmanPositionRecieved});
  Ball3Controller_C::onForcedOut.while_enabled({this, &BatsmanController2::react});
  FieldingAnimation2::OnBatsmanCatchOut.while_enabled({this, &BatsmanController2::OnBatsmanCatchOut});
  MatchCalls::selection_begins.while_enabled({this, &BatsmanController2::ResetToIdleAnimation});
  MatchCalls::celebration.while_enabled({this, &BatsmanController2::PlayMatchEndGameAnimation});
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

void BatsmanController2::set_speed(float speed) {
  if (anim && animBat) anim->speed = animBat->speed = speed;
}

void BatsmanController2::face(bool forward) {
  node().local.scale = {the_match().right_handed() ? 1.f : -1.f, 1, forward ? 1.f : -1.f};
}

// ---- the stroke

int BatsmanController2::GetSelectedTimingWindow() const {
  return timingWindowIndex == 0 && Judge::currentTimingWindowLevel == super_shot_level ? 1 : timingWindowIndex;
}

void BatsmanController2::SetSelectedShotTimingWindow(bool dummy, float swipe_time, float) {
  auto& ball = *Ball2Controller2_C::instance;
  if (dummy) timingWindowIndex = 3;
  ball.SetTimingWindowNormalizedElapsedTime(dummy ? 1 : ball.GetNormalizedElapsedTime() - swipe_time);
}

void BatsmanController2::take_window_from_ball() {
  const TimingBar bar = the_match().meter_bounds(Judge::currentTimingWindowLevel);
  timingWindowIndex = shot_window(bar_window(bar, Ball2Controller2_C::instance->GetNormalizedElapsedTime()));
}

OutType BatsmanController2::GetOutType() const {
  const int scripted = the_match().scripted_out();
  return scripted == -1 ? Judge::currentOutType : OutType(scripted);
}

ShotClip BatsmanController2::stroke() const {
  const auto& batting = *Batting_M::instance;
  const DeliveryLogicAsset2 ball = AllDeliveries2::GetSelectedDelivery();
  const int line = batting.correctedCpLine != out_of_reach ? batting.correctedCpLine : ball.GetCorrectedCpLine();
  if (!batting.isShotConnecting) return ShotClip::at(Judge::GetMissedShotIndex(line, ball.GetRawCpLength()));
  return {line, ball.GetCorrectedCpLength(), shotSectorIndex, GetShotValueByBall3Level()};
}

int BatsmanController2::GetShotValueByBall3Level() const {
  auto& match = the_match();
  return shot_value({GetOutType(), !match.player_bats() && Judge::isplayingDummyShot && match.opponent_is_bot(),
                     timingWindowIndex, Judge::currentTimingWindowLevel,
                     CharacterSystem4_Data::GetCharacterBall3Level(match.striker())});
}

void BatsmanController2::AssignCorrectShot() { take_stroke(stroke().index()); }

void BatsmanController2::take_stroke(int clip) {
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
float BatsmanController2::GetBatsmanSpeed(float otherwise, float highest) const {
  const float left = Ball2Controller2_C::instance->GetTimeTillContactPoint();
  float speed = otherwise;
  if (left > 0 && batsmanFrameRationValue > 0)
    speed = std::min(batsmanFrameRationValue * anim->clip(STATE_SHOT)->length / left, highest);
  return Batting_M::instance->isShotConnecting ? speed : std::clamp(speed, 0.5f, 4.f);
}

void BatsmanController2::update() {
  if (batsmanHips && anim->in("Shot")) stroke_place_ = batsmanHips->position();
  if (!recheckBatsmanSpeed || !anim || !anim->in("Shot")) return;
  const float part = anim->part();
  if (part < normalizedRecheckPoint || part <= batsmanFrameRationValue || batsmanFrameRationValue < 0) return;
  recheckBatsmanSpeed = false;
  set_speed(std::max(0.5f, GetBatsmanSpeed(anim->speed, 2)));
}

void BatsmanController2::PlayBatsmanMissShotAnimation() {
  misses_ = (misses_ + 1) % 3;
  put_clip(anim, animBat, "missed", misses_ ? "missed " + std::to_string(misses_) : "missed");
  play("ShotMiss");
}

void BatsmanController2::PlayBatsmanShotAnimationForIntro(int sector) {
  constexpr std::array battingIntroSectorBasedAnimIndex{480, 684, 609, 532, 377, 261, 304, 309, 112, 76};
  take_stroke(battingIntroSectorBasedAnimIndex.at(std::size_t(sector)));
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
  const bool from_the_right = the_match().release_point() <= 1;
  strikerStartPoint =
      from_the_right ? PalvenorConfig::STRIKER_RUN_START_POINT : PalvenorConfig::NONSTRIKER_RUN_END_POINT;
  StrikerEndPoint = from_the_right ? PalvenorConfig::STRIKER_RUN_END_POINT : PalvenorConfig::NONSTRIKER_RUN_START_POINT;
}

void BatsmanController2::CheckForShotFollowAnimation(int result) {
  deliveryResult = result;
  if (result != wicket) canStartRun = result >= 1 && result <= 3;
  std::string after_it = result == 0 ? "no run" : "return";
  if (result == 4 || result == 6) {
    constexpr std::array joys{"revels", "revels 1", "revels 2", "revels 3"};
    after_it = joys.at(std::size_t(boundaries_++) % joys.size());
  }
  put_clip(anim, animBat, "return", after_it);
}

void BatsmanController2::PLayRunningAnimation() {
  if (canStartRun) {
    legs = the_match().run_legs(deliveryResult);
    const bool slides = thrown_at_stumps(deliveryResult, Ball3AnimManager::Instance->run_manner);
    put_clip(anim, animBat, "run home", slides ? "dives home" : "run home");
    put_clip(anim, animBat, "run completed", slides ? "slides home" : "run completed");
    const bool single = deliveryResult == 1;  // too little for a celebration
    put_clip(anim, animBat, "made it",
             slides   ? (single ? "gets up and nods" : "gets up")
             : single ? std::array{"nods", "nods 1", "nods 2"}.at(std::size_t(singles_++ % 3))
                      : "made it");
    play("CanRunStart");
  } else if (deliveryResult != wicket) {
    set_speed(1);  // the stroke ends at normal speed
  }
}

static std::string swerves(const Node& man, const Node& partner) {  // towards the partner, who is noticed too late
  return man.matrix().inverse().point(partner.position()).x > 0 ? "swerves right" : "swerves left";
}

// Every leg except the last ends with a stop and a turn.
void BatsmanController2::ActiveRunning() {
  if (runCount >= int(legs.size())) return;
  const float seconds = legs[runCount];
  const Vector3 end = runCount % 2 == 0 ? StrikerEndPoint : strikerStartPoint;
  ++runCount;
  if (runCount == deliveryResult)
    after(std::max(0.f, seconds - 0.15f), {this, &BatsmanController2::PlayRunCompleteAnimation});
  else after(std::max(0.f, seconds - 0.35f), {this, &BatsmanController2::PlayGroundStopAnimation});
  after(std::max(0.f, seconds - reach_out_time), {this, &BatsmanController2::reach_for_the_crease});
  if (deliveryResult == 1) after(std::max(0.f, seconds / 2 - 0.33f), {this, &BatsmanController2::meet_partner});
  else if (runCount == 2 && nearly_collide(deliveryResult, Ball3AnimManager::Instance->run_manner))
    after(std::max(0.f, seconds / 2 - 0.5f), {this, &BatsmanController2::meet_partner});
  runningTween = move_to(&node(), end, seconds, Axes(x_axis | z_axis))
                     .ease(Ease::linear)
                     .then({this, &BatsmanController2::OnRunComplete});
}

// Reports that a batter reaches the crease in front of the camera. On the last leg this is the striker.
void BatsmanController2::reach_for_the_crease() {
  const bool last = runCount == deliveryResult;
  if (last) play("RunHome");
  if (last && deliveryResult > 1) tell_mood(true, small_joy);
  const auto partner = NonStrikerController::instance;
  const bool he_comes = (deliveryResult - runCount) % 2 == 0;
  const Node& comes = he_comes || !partner ? node() : partner->node();
  const Vector3& crease = deliveryResult % 2 ? StrikerEndPoint : strikerStartPoint;
  const bool dives = last && thrown_at_stumps(deliveryResult, Ball3AnimManager::Instance->run_manner);
  run_made(last ? 0 : runCount, {comes.position().x, 0, crease.z}, dives);  // 0: the banner shows the total
}

void BatsmanController2::meet_partner() {
  const auto partner = NonStrikerController::instance;
  if (!partner) return play("RunPast");
  const bool late = deliveryResult > 1;  // in a single they greet each other
  put_clip(anim, animBat, "run past", late ? swerves(node(), partner->node()) : "run past");
  put_clip(partner->anim, partner->animBat, "run past", late ? swerves(partner->node(), node()) : "run past",
           "non-striker", "non-striker bat");
  play("RunPast");
  partner->PlayNonStrikerAnimation("RunPast");
}

void BatsmanController2::PlayGroundStopAnimation() { play("GroundStop"); }
void BatsmanController2::PlayRunContinueAnimation() { play("RunContinue"); }

void BatsmanController2::PlayRunCompleteAnimation() {
  canStartRun = false;
  play("RunCompleted");
  const auto& match = the_match();
  PlayerFatigueManager::spent(match.player_bats(), match.striker(), energy_of_runs(deliveryResult));
}

// The striker stays here until the next ball; a camera cut hides the return of both batters. In a lesson the striker
// listens to the coach.
void BatsmanController2::OnRunComplete() {
  if (runCount != deliveryResult) return;
  if (the_match().tutorial) {
    ResetAnimOnTimingIntroBatting();
    face(true);
    put_clip(anim, animBat, "waits", "listens");
    return play("Waits");
  }
  forget_run();
  play("MadeIt");
}

void BatsmanController2::forget_run() {
  runningTween.kill();
  cancel({this, &BatsmanController2::reach_for_the_crease});
  cancel({this, &BatsmanController2::meet_partner});
  cancel({this, &BatsmanController2::PlayGroundStopAnimation});
  cancel({this, &BatsmanController2::PlayRunContinueAnimation});
  cancel({this, &BatsmanController2::PlayRunCompleteAnimation});
  runCount = 0;
  deliveryResult = -1;
  canStartRun = false;
  legs.clear();
}

void BatsmanController2::ResetToIdleAnimation() {
  ResetAnimOnTimingIntroBatting();
  play("Idle");
  face(true);
}

void BatsmanController2::ResetAnimOnTimingIntroBatting() {
  cancel({this, &BatsmanController2::ResetToIdleAnimation});
  forget_run();
  stepping.kill();
  recheckBatsmanSpeed = false;
  if (anim) anim->clear_triggers();
  if (animBat) animBat->clear_triggers();
  stroke_place_.reset();
  node().position(startPosition);
  node().rotation({});
  if (batsmanHips) batsmanHips->local = batsmanHipsPositionOnStart;
}

// ---- steps across the crease: the figure may be mirrored, so the clips have the opposite names

void BatsmanController2::step_to(int position, bool left) {
  stepping =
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
  Vector3 at = node().position();
  at.x = crease_x(position, the_match().right_handed());
  node().position(at);
}

void BatsmanController2::EventReceivedBothReadyDelivery() {
  currentPositionIndexForBowler = 0;
  constexpr double photo_is_small = 0.5;
  after(photo_is_small, {this, &BatsmanController2::say_what_he_thinks}, replace);
  // Cancel what the last ball has left.
  cancel({this, &BatsmanController2::ResetAfterBowled});
  cancel({this, &BatsmanController2::react});
  cancel({this, &BatsmanController2::hang_his_head});
  cancel({this, &BatsmanController2::looks_a_fool});
}

// ---- during the bowler's way back

void BatsmanController2::remember_ball() { last_ball_ = {the_match().striker(), the_match().result_to_show()}; }

void BatsmanController2::say_what_he_thinks() {
  const auto& match = the_match();
  const auto [faced_it, result] = last_ball_;
  const bool boundary = result == 4 || result == 6;
  if (match.tutorial || faced_it != match.striker() || !match.balls_of_innings() || !anim->in("Idle")) return;
  if (!boundary && result) return;
  put_clip(anim, animBat, "waits", boundary ? "calls his shot" : "pats the pitch");
  play("Waits");
}
Vector3 BatsmanController2::be_glad() {
  const Vector3 place = stand_beside_stumps();
  return play("Rejoices"), place;
}
Vector3 BatsmanController2::be_sad() {
  const Vector3 place = stand_beside_stumps();
  put_clip(anim, animBat, "reaction", "sulks");
  return play("Reaction"), place;
}
Vector3 BatsmanController2::stand_beside_stumps() {
  constexpr float beside_his_stumps = -0.75f;  // otherwise the stumps are visible between the legs
  Vector3 stands = batsmanHips->position();
  stands.x = std::min(stands.x, beside_his_stumps);
  node().position({stands.x, node().position().y, stands.z});
  return stands;
}
void BatsmanController2::lift_bat() {
  if (anim && anim->in("Idle")) play("Ready");
}
void BatsmanController2::is_ready() {
  cancel({this, &BatsmanController2::say_what_he_thinks});
  if (anim->in("Waits")) play("Idle");
}

// ---- being out, and the end of the match

void BatsmanController2::react() {
  const std::string way = awaits_ball() ? "bowled in his stance" : "out";
  put_clip(anim, animBat, "reaction", way);
  play("Reaction");
}

void BatsmanController2::turn_away(Vector3 from, float yaw) {
  stroke_place_.reset();
  node().position(from);
  node().euler({0, yaw, 0});
}
void BatsmanController2::is_walking_off(Vector3 from, float yaw) {
  turn_away(from, yaw);
  hang_his_head();
}
void BatsmanController2::walk_off(Vector3 from, float yaw) {
  turn_away(from, yaw);
  // The event for the dismissal arrives in the same frame and must start its reaction first.
  after(0.05, {this, &BatsmanController2::hang_his_head});
}
void BatsmanController2::hang_his_head() { play("Leaves"); }

// After a stroke its own clip shows the reaction, unless there is a mishap.
void BatsmanController2::ball_is_missed() {
  const Mishap it = mishap();
  if (it != Mishap::none && !keepers(it))
    return after(batter_feels_it_after(), {this, &BatsmanController2::looks_a_fool}, replace);
  if (!the_match().tutorial && awaits_ball()) play("LetsPass");
}
double BatsmanController2::until_bat_is_past() const {
  if (!anim->in("Shot") || anim->speed <= 0) return 0;
  constexpr float follows_through = 0.1f;
  const float left = batsmanFrameRationValue + follows_through - anim->part();
  return std::max(0.f, left * anim->clip()->length / anim->speed);
}
void BatsmanController2::looks_a_fool() {
  const Mishap it = mishap();
  put_clip(anim, animBat, "mishap",
           it == Mishap::whirls          ? "whirls"
           : it == Mishap::loses_his_bat ? "loses his bat"
                                         : "is pecked");
  anim->clear_triggers(), animBat->clear_triggers();  // the mishap interrupts the stroke
  stroke_place_ = batsmanHips->position();
  play("Mishap");
}

void BatsmanController2::EventBall2AnimationAtStumpsFrame() {
  react();
  auto& match = the_match();
  if (AllDeliveries2::GetStumpIndexBasedOnBatsmanType(match.right_handed()) == -1) return;
  // In a lesson the innings ends after the ball, so the usual time applies.
  const bool ends_innings = !match.tutorial && DeliveryResult::pIsPlayerBowled() && match.last_ball();
  after(ends_innings ? PalvenorConfig::RESET_TIME_AFTER_CATCH_OUT.seconds : totalResetTimeAfterBolwed,
        {this, &BatsmanController2::ResetAfterBowled});
}

void BatsmanController2::ResetAfterBowled() { the_match().ender = "batsman", the_match().end_ball(); }

void BatsmanController2::OnBatsmanCatchOut() {
  after(0.7 * FieldingManagerNew_M::instance->activeFielderCollectAnimationLength, {this, &BatsmanController2::react});
}

void BatsmanController2::PlayMatchEndGameAnimation(bool won) {
  auto& match = the_match();
  forget_run();
  node().local.scale = {1, 1, 1};
  node().rotation({});
  if (won && match.player_leads()) return node().activate(false);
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
  if (state.name == "RunStart") {
    ActiveRunning();
    if (NonStrikerController::instance) NonStrikerController::instance->PlayShotToRunAnimation();
  } else if (state.name == "TurnBack") {
    after(0.2, {this, &BatsmanController2::PlayRunContinueAnimation});
  } else if (state.name == "Reaction") {
    if (!the_match().player_bats()) play_sound(PalvSoundManager::CROWD_REACT_ON6);
  } else if (state.name == "Return" || state.name == "Missed") {
    set_speed(1);
  } else if (state.name == "Mishap") {
    stand_where_the_stroke_ended();  // or, without a stroke, where the striker stood
  } else if (state.name == "Celebration" && the_match().player_bats() && CutSceneCameraController::instance) {
    CutSceneCameraController::instance->PlayCameraRotationAnimation(PalvenorConfig::MATCH_END_CAMERA_POSITION,
                                                                    PalvenorConfig::MATCH_END_CAMERA_ROTATION);
  }
}

void BatsmanController2::stand_where_the_stroke_ended() {
  if (!stroke_place_) return;
  node().position({stroke_place_->x, node().position().y, stroke_place_->z});
  stroke_place_.reset();
}

void BatsmanController2::OnStateExit(Animator&, const StateInfo& state, int) {
  if (state.name == "Shot") {
    stand_where_the_stroke_ended();
  } else if (state.name == "TurnBack" && (runCount == 1 || runCount == 2)) {
    face(runCount == 2);
    ActiveRunning();
  }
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
