/*
 * Turns a judged stroke into a table row, a fielder, a result and a flight. An allocation builds
 * the row's key from level, timing and sector, and the first candidate able to take the ball
 * decides the runs, collect point and path number. An edge to the keeper gets its own key and a
 * wicket instead. One of the two must have run before the contact event, because the flight then
 * started uses the stored indexes. The view plays it and reports the last frame back here, where
 * it is raised as a match event. Each new delivery first stops and resets the view.
 */
#include "game/pitch/ball/struck_ball.hpp"

#include "engine/script/record.hpp"
#include "game/core/event_id.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/edges.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/ball/struck_ball_view.hpp"
#include "game/pitch/ball/struck_clips.hpp"
#include "game/pitch/ball/struck_paths.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/batting/timing_windows.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/nets/testing_manager.hpp"
#include "records/match/messages.hpp"

namespace game {

Ref<Ball3ControllerNew_M>& Ball3ControllerNew_M::instance = initially();

SCENE_FIELDS(Ball3ControllerNew_M, ball3Controller_C, distanceToBoundaryFinder)

using BattingLogic = CharactersBattingLogic3;

constexpr int airborne_edge_key = 99;  // stands for edges in the air in the keys

void Ball3ControllerNew_M::enabled() {
  InningsGameState::enabled();
  auto& match = the_match();
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY,
                      {this, &Ball3ControllerNew_M::EventReceivedBothReadyDelivery});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME,
                      {this, &Ball3ControllerNew_M::EventBall2AnimationAtContactFrame});
  match.while_enabled(EVENT_BALL3_ANIMATION_AT_END_FRAME, {this, &Ball3ControllerNew_M::EventBall3AnimationAtEndFrame});
}

void Ball3ControllerNew_M::Init() {
  ball3Controller_C->Init();
  UnhideBall(false);
}

void Ball3ControllerNew_M::EventReceivedBothReadyDelivery() {
  if (distanceToBoundaryFinder) distanceToBoundaryFinder->local.rotation = {};
  ball3Controller_C->StopFlight();
  ball3Controller_C->ResetParentTransformValues();
  UnhideBall(false);
  isIEBowled = false;
  ball3Controller_C->EnableTrail(false);
}

// ---- the row of the fielding table

bool is_airborne_edge(OutType out, float sector) {
  // Balloons count only in one sector each, 1 or 8; in other sectors they keep their ordinary
  // level and window. Slips count whatever the sector, so this still holds once their sector has
  // been replaced by 99.
  return (out == OutType::IEBalloon && sector == 1) || (out == OutType::OEBalloon && sector == 8) ||
         out == OutType::OESlips;
}

int Ball3ControllerNew_M::GetTimingWindowLevel(int window, float sector) const {
  return is_airborne_edge(BattingLogic::currentOutType, sector) ? airborne_edge_key : window;
}

int Ball3ControllerNew_M::GetCharacterBall3Level() const {
  // Reads selectedSector, not an argument, so the sector must be stored before this is called.
  if (is_airborne_edge(BattingLogic::currentOutType, selectedSector)) return airborne_edge_key;
  return BattingLogic::currentTimingWindowLevel == super_shot_level
             ? 0
             : CharacterSystem4_Data::GetCharacterBall3Level(the_match().striker());
}

int Ball3ControllerNew_M::GetCharacterBall3LevelInCaseOfTutorial() const {
  return is_airborne_edge(BattingLogic::currentOutType, selectedSector) ? airborne_edge_key : 2;
}

void Ball3ControllerNew_M::SetTimeScaleBasedOnBall3Level(int window) {
  using enum records::Shot::Timing;
  timeScaleBasedOnBall3Level = window == perfect || window == good || window == airborne_edge_key ? 0.7f : 1.5f;
}

std::string allocation_key(OutType out, int level, int window, float sector) {
  // Level and window are both replaced, so one row serves every striker and timing. Only slips
  // lose their sector too: a balloon in sector 8 still has 8 as the last part of its key. Values
  // that were already replaced pass through unchanged.
  if (is_airborne_edge(out, sector)) level = window = airborne_edge_key;
  if (out == OutType::OESlips) sector = airborne_edge_key;
  return std::to_string(level) + "_" + std::to_string(window) + "_" + decimal(sector);
}

int level_of_clean_hits() {
  const auto& match = the_match();
  return match.first_match() ? 2 : CharacterSystem4_Data::GetCharacterBall3Level(match.striker());
}

int first_able_candidate(const FielderAllocationStruct& row) {
  // The order of the nine candidates is their precedence: a later one is asked only if all before
  // it are unable to reach the ball with the dive the row requires. If none is able, the last
  // index, 8, is returned, so the caller can still read the row.
  for (int i = 0; i < 9; ++i)
    if (the_match().able_fielder(row.posIndex[i], row.requiredDive[i]) != -1) return i;
  log(Level::warning,
      "Ball3ControllerNew_M, GetLowestMatchIndex. Loop should never reach this point. Investigate if this log is seen");
  return 8;
}

void Ball3ControllerNew_M::AllocateBall3AndFielder(int timingWindow, float sector) {
  auto& match = the_match();
  ball3Controller_C->ResetParentTransformValues();
  selectedShotTimingWindow = GetTimingWindowLevel(timingWindow, sector);
  selectedSector = BattingLogic::currentOutType == OutType::OESlips ? airborne_edge_key : sector;
  charball3Level = GetCharacterBall3Level();
  // Overrides the level just found: a first match or a super shot uses level 2, or 99 for an edge
  // in the air. The 0 that GetCharacterBall3Level gives for a super shot therefore never reaches
  // the key.
  if (match.first_match() || BattingLogic::currentTimingWindowLevel == super_shot_level)
    charball3Level = GetCharacterBall3LevelInCaseOfTutorial();
  ball3AnimKey = allocation_key(BattingLogic::currentOutType, charball3Level, selectedShotTimingWindow, selectedSector);
  SetTimeScaleBasedOnBall3Level(selectedShotTimingWindow);

  // The row must be stored before the choice, since GetLowestMatchIndex looks at this member. The
  // chosen index then selects runs and collect point from the same candidate, which keeps the
  // result and the fielding in agreement.
  tempFielderAllocation = FielderData::row(ball3AnimKey);
  const auto& row = tempFielderAllocation;
  const int chosen = GetLowestMatchIndex();
  match.set_result(row.runs[chosen]);
  collectPointIndex = row.catchPoint[chosen];
  ball3AnimIndex = row.ball3ClipIndex.at(std::size_t(AllDeliveries2::GetSelectedDelivery().GetCpIndex2()));

  // Comes after both indexes are set, because ball3TravelDuration looks up the length by them;
  // earlier, the roles would be timed by the previous ball's flight.
  if (FieldingManagerNew_M::instance) FieldingManagerNew_M::instance->assign_roles(row, chosen, ball3TravelDuration());

  record("row", row.key);
  record("flight", ball3AnimIndex);
  record("collect_point", collectPointIndex);
}

void Ball3ControllerNew_M::CalculateBall3ForcedOut() {
  ball3Controller_C->ResetParentTransformValues();
  const OutType out = BatsmanController2::instance->GetOutType();
  const DeliveryLogicAsset2 ball = AllDeliveries2::GetSelectedDelivery();
  // The path number and collect point of the last allocation are left as they were. Code that
  // needs the duration of either kind of ball should therefore call flight_seconds, which chooses
  // by isForcedOut.
  ball3AnimKey =
      Ball3OeIeData::key_of(out != OutType::OEKeeper, the_match().bowler_spins(), BattingLogic::netLateralMotionIndex,
                            ball.GetCorrectedCpLine(), ball.GetRawCpLength());
  forcedOutAnimIndex = Ball3Data2::GetForcedBall3AnimIndex(ball3AnimKey);
  if (out == OutType::IEBowled) isIEBowled = true;
  // The wicket is set when the edge is calculated, before its flight has been shown.
  the_match().set_result(wicket);
  record("edge", ball3AnimKey);
}

// ---- the flight

float Ball3ControllerNew_M::ball3TravelDuration() const {
  return GenericAnimationHolder().GetGenericAnimationLength(collectPointIndex, ball3AnimIndex);
}
float Ball3ControllerNew_M::GetBall3ForceoutAnimDuration() const {
  return GenericAnimationHolder().GetKeeperAnimLength(forcedOutAnimIndex);
}
float Ball3ControllerNew_M::flight_seconds() const {
  return Batting_M::instance->isForcedOut ? GetBall3ForceoutAnimDuration() : ball3TravelDuration();
}
std::optional<float> Ball3ControllerNew_M::seconds_until_taken() const {
  // The path number is decoded again to find the kind of flight, and with it the frame at which
  // the ball is taken. At 30 frames a second, a taken frame of 45 gives 1.5 seconds. A number
  // without a path gives an empty result.
  const auto path = ball_path(ball3AnimIndex);
  return path ? std::optional(flight_shape(flight_kind(*path, collectPointIndex)).seconds_until_taken()) : std::nullopt;
}
int Ball3ControllerNew_M::GetBall3Sign() const { return the_match().right_handed() ? 1 : -1; }
void Ball3ControllerNew_M::UnhideBall(bool show) { ball3Controller_C->UnhideBall(show); }

void Ball3ControllerNew_M::EventBall2AnimationAtContactFrame() {
  const bool forced_out = Batting_M::instance->isForcedOut, connects = Batting_M::instance->isShotConnecting;
  TestingManager::Test_ShowBall3TriggeredOrNot(std::string("EventBall2AnimationAtContactFrame, IsForcedOut : ") +
                                               true_false(forced_out) + " isShotConnecting : " + true_false(connects));
  // On a plain miss neither flag is set, so the struck ball stays hidden and no flight starts.
  if (forced_out || connects) StartBall3Animation();
}

void Ball3ControllerNew_M::StartBall3Animation() {
  UnhideBall(true);
  if (Batting_M::instance->isForcedOut)
    return ball3Controller_C->StartForcedOutBall3Animation(GetBall3ForceoutAnimDuration());
  // Multiplying mirrors the flight only if the scale was reset during the allocation; otherwise a
  // second ball to a left-hander would be turned back. It must also precede the view's start,
  // which uses the ball's matrix to choose the landing. For edges to the keeper the view mirrors
  // its own node instead.
  ball3Controller_C->ball->local.scale.x *= float(GetBall3Sign());
  ball3Controller_C->StartBall3Animation(ball3TravelDuration());
}

void Ball3ControllerNew_M::Ball3AtEndFrame() { the_match().raise(EVENT_BALL3_ANIMATION_AT_END_FRAME); }

void Ball3ControllerNew_M::EventBall3AnimationAtEndFrame() {
  const int result = the_match().local_result();
  // Fours and sixes are left out, and so is the tutorial.
  if (result != 4 && result != 6 && !the_match().tutorial) play_sound(PalvSoundManager::BALL3_END_SOUND);
}

}  // namespace game
