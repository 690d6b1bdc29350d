#include "game/pitch/batting/swipe_advice.hpp"

#include <set>

#include "engine/runtime/statics.hpp"
#include "engine/tween/tween.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/batting_swipe_input_handler.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "records/match/messages.hpp"

namespace game {

namespace {
enum class Flaw { none, too_soon, too_late, wrong_direction };
}  // namespace

static bool swiped_too_soon() {
  const auto& input = BattingSwipeInputHandler::instance;  // null if the player has left the match
  return input && input->swiped_too_soon();
}

static Flaw flaw_of_swipe() {
  const auto& batting = *Batting_M::instance;
  if (batting.isDefaultShotSent) return !batting.isShotSelected && swiped_too_soon() ? Flaw::too_soon : Flaw::too_late;
  if (!CharactersBattingLogic3::hasPlayedCorrectShot) return Flaw::wrong_direction;
  const int window = batting.selectedShotTimingWindowOnBattingClient;
  return window == records::Shot::too_early ? Flaw::too_soon
         : window >= records::Shot::ok      ? Flaw::too_late
                                            : Flaw::none;
}

std::string right_swipe_advice() {
  const std::string ball = AllDeliveries2::GetDeliveryKey();
  const int swiped = CharactersBattingLogic3::selectedSector;
  const std::string nearly_right_advice = BpLengthIndicator::near_miss_advice(ball, swiped);
  return nearly_right_advice.empty() ? BpLengthIndicator::wrong_swipe_advice(ball, swiped) : nearly_right_advice;
}

bool swiped_as_shown() {
  return BpLengthIndicator::shows_sector(AllDeliveries2::GetDeliveryKey(), CharactersBattingLogic3::selectedSector);
}

std::string swipe_advice() {
  const auto& batting = *Batting_M::instance;
  switch (flaw_of_swipe()) {
    case Flaw::none:
      return "";
    case Flaw::too_soon:
      return "Too soon! Let it leave his hand first.";
    case Flaw::too_late:
      return batting.isDefaultShotSent && !batting.isShotSelected ? "Swipe when it leaves his hand!"
                                                                  : "Sooner! Swipe when it leaves his hand.";
    case Flaw::wrong_direction:
      break;
  }
  return batting.defaultPositionIndex ? ""
                                      : right_swipe_advice();  // after a step aside the ring doesn't show the right way
}

namespace {
struct Explained {
  int ball = -1;  // the last missed ball
  bool is_explained = false;
  std::set<Flaw> flaws;
};
Explained& explained = each_match(Explained());
}  // namespace

bool should_explain_miss() {
  const auto& match = the_match();
  constexpr int newcomer_match_count = 2, innings_offset = 1000;
  const int ball = match.innings() * innings_offset + match.balls_of_innings();
  if (std::exchange(explained.ball, ball) == ball) return explained.is_explained;
  const bool is_new = explained.flaws.insert(flaw_of_swipe()).second;
  const bool newcomer = match.matches_played() < newcomer_match_count;
  return explained.is_explained = is_new || (newcomer && !explained.is_explained);
}

SCENE_FIELDS(BetterWay, shown, arrow, hand, ring)

void BetterWay::enabled() {
  hide();
  const auto& match = the_match();
  if (match.tutorial) return;  // in lessons the coach explains it
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &BetterWay::on_ball_missed});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BetterWay::hide});
  MatchEvents::selection_started.while_enabled({this, &BetterWay::hide});
}

void BetterWay::on_ball_missed() {
  const auto& match = the_match();
  if (!match.player_bats() || match.practice() || match.shot().connects || match.shot().forced_out) return;
  // If a spinner has bowled the batter, this event still comes, but OUT! is shown in this place.
  if (DeliveryResult::pIsPlayerBowled()) return;
  const Flaw flaw = flaw_of_swipe();
  if (flaw == Flaw::none || Batting_M::instance->defaultPositionIndex || !should_explain_miss()) return;
  arrow->activate(flaw == Flaw::wrong_direction);
  ring->parent()->activate(flaw != Flaw::wrong_direction);
  swipe_direction_ = BpLengthIndicator::swipe_direction(AllDeliveries2::GetDeliveryKey());
  arrow->local_euler({0, 0, -std::atan2(swipe_direction_.x, swipe_direction_.y) * 180 / pi});
  constexpr double bar_fade_seconds = 0.45, shown_seconds = 1.5;
  animation_start_ = now().game + bar_fade_seconds;
  fade_to(shown, 1, 0.2).delay(bar_fade_seconds).then([this] { fade_to(shown, 0, 0.2).delay(shown_seconds); });
}

void BetterWay::hide() {
  kill_tweens(shown);
  shown->alpha = 0;
}

void BetterWay::update() {
  if (shown->alpha == 0) return;
  constexpr float half_length = 120, swipe_seconds = 0.5f, pause_seconds = 0.25f;  // the last two are seconds
  const float ring_seconds = arrow->active() ? 0 : 0.6f;
  const float time = float(
      std::fmod(std::max(0., now().game - animation_start_), double(ring_seconds + swipe_seconds + pause_seconds)));
  const float ring_opening = ring_seconds > 0 ? std::max(0.f, 1 - time / ring_seconds) : 0;
  ring->local.scale = {1 + 2 * ring_opening, 1 + 2 * ring_opening, 1};
  const float fraction = std::clamp((time - ring_seconds) / swipe_seconds, 0.f, 1.f);
  const Vector2 at = swipe_direction_ * (half_length * (2 * fraction * fraction * (3 - 2 * fraction) - 1));
  hand->local.position = {at.x, at.y, 0};
}

}  // namespace game
