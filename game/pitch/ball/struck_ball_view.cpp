/*
 * Shows the flight that Ball3ControllerNew_M has chosen: it puts the clip into the animator's
 * slot, triggers it, and handles mirroring, trails and the place where a boundary lands. The
 * clip's last frame reaches Ball3AnimEvents, which passes it to the controller; the match event
 * raised there comes back to this class, which hides the ball and ends the delivery or reports the
 * forced dismissal. Transforms and animator speed carry over between flights, so they have to be
 * reset before the next one.
 */
#include "game/pitch/ball/struck_ball_view.hpp"

#include "game/core/event_id.hpp"
#include "game/core/graphics.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/ball/struck_clips.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/stadium/landing_places.hpp"
#include "game/pitch/stadium/six_landing.hpp"
#include "game/pitch/stadium/stadium_controller.hpp"
#include "records/match/messages.hpp"

namespace game {

Event<>& Ball3Controller_C::onForcedOut = initially();

SCENE_FIELDS(Ball3Controller_C, ball, ball3Object, trailEffect, anim)
SCENE_FIELDS(Ball3AnimEvents, &Ball3AnimEvents::Ball3AtEndFrame)

constexpr const char* flight_slot = "0_0_1_0";

void Ball3Controller_C::enabled() {
  the_match().while_enabled(EVENT_BALL3_ANIMATION_AT_END_FRAME,
                            {this, &Ball3Controller_C::EventBall3AnimationAtEndFrame});
}

void Ball3Controller_C::Init() {
  auto trails = node().get_all<Trail>();
  if (!trails.empty()) trail = trails.front();
  EnableTrail(false);
}

// A flight may have mirrored either node.
void Ball3Controller_C::ResetParentTransformValues() {
  ball->local = {};
  node().local.scale = {1, 1, 1};
  ball3Object->local.position = {};
}

void Ball3Controller_C::UnhideBall(bool status) {
  ball3Object->activate(status);
  ball->activate(status);
}

void Ball3Controller_C::EnableTrail(bool status) {
  if (!trail) return;
  // Clearing comes first, so that a trail switched on again doesn't join old points to the ball's
  // new position.
  trail->clear();
  trail->enable(status);
}

void Ball3Controller_C::StartBall3Animation(float) {
  ShowTrailEffect();
  auto& model = *Ball3ControllerNew_M::instance;
  choose_landing();
  anim->clip(flight_slot, Ball3AnimManager::Instance->GetBall3Animation(model.collectPointIndex, model.ball3AnimIndex));
  anim->trigger("TriggerBall3");
  start(ShowTrailWithDelay());
}

// Metres between the end of the flight and the fielder who runs after the ball in vain; empty if there is none.
static std::optional<float> late_fielder_distance() {
  const auto& field = FieldingManagerNew_M::instance;
  const auto fielder = field ? field->active_fielder() : nullptr;
  // Zero stands for a fielder who is at the ball itself. It differs from an empty result, which
  // means that nobody is near enough to be shown.
  if (fielder && fielder->fielderType == FielderType::FIELDER) return 0;
  const auto chasing_fielder = field ? field->chasing_fielder() : nullptr;
  if (!chasing_fielder || !chasing_fielder->fielderAnimation->is_running_to_rope()) return {};
  return distance(chasing_fielder->ball3DestinationPoint, chasing_fielder->ball3DestinationPointForReact);
}

void Ball3Controller_C::choose_landing() {
  const auto& model = *Ball3ControllerNew_M::instance;
  auto& flights = *Ball3AnimManager::Instance;
  // Landings are kept as for a right-hander, but places in the stadium are searched in the world.
  // With just the mirror applied, a usual point at x 60 is searched at x -60, and a place found at
  // -62 is stored as 62.
  const Matrix world = ball->matrix(), to_local = world.inverse();  // mirrored for a left-hander
  const auto& stadium = StadiumController::instance;
  const auto fielder_distance = late_fielder_distance();
  flights.choose_landing(
      model.collectPointIndex, model.ball3AnimIndex, [&](Ending ending, Vector3 usual_point) -> std::optional<Vector3> {
        // An empty distance also compares unequal to 0, so these two endings are refused both
        // without a fielder and with one who is still some way off.
        if ((ending == Ending::past_diving_fielder || ending == Ending::over_fielder) && fielder_distance != 0)
          return {};
        // Here a fielder at any distance will do, even 0; only an empty distance refuses the
        // ending.
        if (ending == Ending::bounce_over_rope && !fielder_distance) return {};
        if (!stadium) return usual_point;
        const auto found = landing_point(stadium->GetAdjustedArenaIndex(), ending, world.point(usual_point));
        return found ? std::optional(to_local.point(*found)) : std::nullopt;
      });
  if (model.collectPointIndex != 2 || !SixLanding::instance) return;
  flights.landing.late_fielder_distance = fielder_distance;
  if (flights.landing.ending == Ending::past_diving_fielder)
    FieldingManagerNew_M::instance->active_fielder()->fielderAnimation->dive_and_miss();
  const float seconds = flights.GetBall3AnimationLength(model.collectPointIndex, model.ball3AnimIndex);
  // A copy is converted to world coordinates, because the landing in flights must stay in the
  // ball's own space. The time passed on is the part of the flight before the landing: 3 seconds
  // at a fraction of 0.5 would give 1.5.
  Landing landing = flights.landing;
  landing.point = world.point(landing.point);
  SixLanding::instance->prepare(landing, seconds * landing_fraction(landing.ending));
}

Routine Ball3Controller_C::ShowTrailWithDelay() {
  co_await seconds(0.5);
  EnableTrail(true);
}

void Ball3Controller_C::StartForcedOutBall3Animation(float) {
  anim->clip(flight_slot, Ball3AnimManager::Instance->GetBall3KeeperAnimation(
                              Ball3ControllerNew_M::instance->forcedOutAnimIndex, the_match().shot().onto_stumps));
  // Mirrors the whole node, whereas an ordinary flight mirrors the ball. Changing the sign relies
  // on the reset in CalculateBall3ForcedOut having put the scale back to 1.
  if (!the_match().right_handed()) node().local.scale.x = -node().local.scale.x;
  anim->trigger("TriggerBall3");
  // The animator keeps this speed, so both OnCompleteForcedOut and StopFlight set it back to 1;
  // otherwise the next ordinary flight would run too fast.
  anim->speed = 1.5f;
}

// If a ball is bowled again, the old one may still be in the air, and its last frame would end the new one.
void Ball3Controller_C::StopFlight() {
  // Also ends a trail still waiting for its half second, which would otherwise appear on the new
  // ball.
  stop_routines();
  anim->restart();
  anim->speed = 1;
}

// Only good hits of the local player have a trail.
void Ball3Controller_C::ShowTrailEffect() {
  if (!trailEffect) return;
  auto show = [this](bool on) {
    if (on) {
      trailEffect->node().activate(true);
      trailEffect->play();
    } else {
      trailEffect->clear();
      trailEffect->node().activate(false);
    }
  };
  if (!has_visual_effects() || !the_match().player_bats() || !CharactersBattingLogic3::hasPlayedCorrectShot)
    return show(false);
  const int level = Ball3ControllerNew_M::instance->GetCharacterBall3Level(),
            window = Batting_M::instance->selectedShotTimingWindowOnBattingClient;
  using enum records::Shot::Timing;
  // An edge in the air has level 99 and leaves here, with the effect unchanged. Of the rest, a
  // perfect hit shows it at levels 0 to 2, a good one at level 1 only, and an ok one clears it.
  if (level < 0 || level > 2 || window < perfect || window > ok) return;
  if (window == good && level != 1) return;  // the trail stays as the last hit left it
  show(window != ok);
}

void Ball3Controller_C::EventBall3AnimationAtEndFrame() {
  if (Batting_M::instance->isForcedOut) return OnCompleteForcedOut();
  DisableBall3OnCallbackComplete();
  // After a wicket the ball is hidden but the delivery isn't ended from here.
  if (the_match().result() != wicket) {
    the_match().ball_ended_by = "ball";
    the_match().end_ball();
  }
}

void Ball3Controller_C::OnCompleteForcedOut() {
  ball3Object->local.position = {};
  UnhideBall(false);
  anim->speed = 1;
  // Raised last, so that listeners find the ball hidden and the animator at normal speed.
  onForcedOut();
}

void Ball3Controller_C::DisableBall3OnCallbackComplete() {
  if (the_match().local_result() == 4) return;  // a four stays where it came to rest
  UnhideBall(false);
  if (FieldingManagerNew_M::instance) FieldingManagerNew_M::instance->SetDummyBallInFielderHand();
}

void Ball3AnimEvents::Ball3AtEndFrame() { Ball3ControllerNew_M::instance->Ball3AtEndFrame(); }

}  // namespace game
