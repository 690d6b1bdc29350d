#include "game/pitch/batting/better_swipe.hpp"

#include <set>

#include "engine/runtime/statics.hpp"
#include "engine/tween/tween.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/batting_swipe_input_handler.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

namespace {
enum class Flaw { none, too_soon, too_late, wrong_way };
}  // namespace

static bool swiped_too_soon() {
  const auto& input = BattingSwipeInputHandler::instance;  // null if the player has left the match
  return input && input->swiped_too_soon();
}

static Flaw flaw_of_swipe() {
  constexpr int early = 0, ok = 3;  // timings of a shot
  const auto& batting = *Batting_M::instance;
  if (batting.isDefaultShotSent) return !batting.isShotSelected && swiped_too_soon() ? Flaw::too_soon : Flaw::too_late;
  if (!CharactersBattingLogic3::hasPlayedCorrectShot) return Flaw::wrong_way;
  const int window = batting.selectedShotTimingWindowOnBattingClient;
  return window == early ? Flaw::too_soon : window >= ok ? Flaw::too_late : Flaw::none;
}

std::string right_way() {
  const std::string ball = AllDeliveries2::GetDeliveryKey();
  const int swiped = CharactersBattingLogic3::selectedSector;
  const std::string nearly = BpLengthIndicator::nearly_right(ball, swiped);
  return nearly.empty() ? BpLengthIndicator::where_to_swipe(ball, swiped) : nearly;
}

std::string better_swipe() {
  const auto& batting = *Batting_M::instance;
  switch (flaw_of_swipe()) {
    case Flaw::none:
      return "";
    case Flaw::too_soon:
      return "Too soon! Let it leave his hand first.";
    case Flaw::too_late:
      return batting.isDefaultShotSent && !batting.isShotSelected ? "Swipe when it leaves his hand!"
                                                                  : "Sooner! Swipe when it leaves his hand.";
    case Flaw::wrong_way:
      break;
  }
  return batting.defaultPositionIndex ? "" : right_way();  // after a step aside the ring doesn't show the right way
}

namespace {
struct Explained {
  int ball = -1;  // the last missed ball
  bool is_told = false;
  std::set<Flaw> flaws;
};
Explained& explained = each_match(Explained());
}  // namespace

bool explains_miss() {
  const auto& match = the_match();
  constexpr int newcomers_matches = 2, an_innings = 1000;
  const int ball = match.innings() * an_innings + match.balls_of_innings();
  if (std::exchange(explained.ball, ball) == ball) return explained.is_told;
  const bool is_new = explained.flaws.insert(flaw_of_swipe()).second;
  const bool newcomer = match.matches_played() < newcomers_matches;
  return explained.is_told = is_new || (newcomer && !explained.is_told);
}

SCENE_FIELDS(BetterWay, shown, arrow, hand, ring)

void BetterWay::enabled() {
  end();
  const auto& match = the_match();
  if (match.tutorial) return;  // in lessons the coach explains it
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &BetterWay::ball_is_missed});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BetterWay::end});
  MatchCalls::selection_begins.while_enabled({this, &BetterWay::end});
}

void BetterWay::ball_is_missed() {
  const auto& match = the_match();
  if (!match.player_bats() || match.practice() || match.shot().connects || match.shot().forced_out) return;
  // If a spinner has bowled the batter, this event still comes, but OUT! is shown in this place.
  if (DeliveryResult::pIsPlayerBowled()) return;
  const Flaw flaw = flaw_of_swipe();
  if (flaw == Flaw::none || Batting_M::instance->defaultPositionIndex || !explains_miss()) return;
  arrow->activate(flaw == Flaw::wrong_way);
  ring->parent()->activate(flaw != Flaw::wrong_way);
  way_ = BpLengthIndicator::way_to_swipe(AllDeliveries2::GetDeliveryKey());
  arrow->local_euler({0, 0, -std::atan2(way_.x, way_.y) * 180 / pi});
  constexpr double until_bar_is_gone = 0.45, shown_for = 1.5;
  since_ = now().game + until_bar_is_gone;
  fade_to(shown, 1, 0.2).delay(until_bar_is_gone).then([this] { fade_to(shown, 0, 0.2).delay(shown_for); });
}

void BetterWay::end() {
  kill_tweens(Ref<Object>(shown));
  shown->alpha = 0;
}

void BetterWay::update() {
  if (shown->alpha == 0) return;
  constexpr float reaches = 120, swipes = 0.5f, rests = 0.25f;  // the last two are seconds
  const float closes = arrow->active() ? 0 : 0.6f;
  const float time = float(std::fmod(std::max(0., now().game - since_), double(closes + swipes + rests)));
  const float open = closes > 0 ? std::max(0.f, 1 - time / closes) : 0;
  ring->local.scale = {1 + 2 * open, 1 + 2 * open, 1};
  const float part = std::clamp((time - closes) / swipes, 0.f, 1.f);
  const Vector2 at = way_ * (reaches * (2 * part * part * (3 - 2 * part) - 1));
  hand->local.position = {at.x, at.y, 0};
}

}  // namespace game
