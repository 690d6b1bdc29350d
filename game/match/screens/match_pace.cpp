#include "game/match/screens/match_pace.hpp"

#include "engine/tween/tween.hpp"
#include "engine/ui/touch.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/core/chosen_match.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/screens/innings_start_c.hpp"
#include "game/match/screens/lobby_popup.hpp"
#include "game/pitch/bowling/bowlers_target.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "records/cricket_rules.hpp"

namespace game {

SCENE_FIELDS(MatchPace, finish, can_skip, &MatchPace::play_the_rest)

namespace {
constexpr double skip_speed = 6, finish_speed = 6;  // speed factors
// Speed factors; frequent boundaries are shown faster.
constexpr double fielded_speed = 1.25, boundary_speed = 1.15, frequent_speed = 1.25;
constexpr double stroke_time = 0.5;  // seconds; what follows the stroke at once keeps its normal speed
constexpr double decided_speed = 1.4;
constexpr double search_speed = 4;  // speed factor; only the ground is visible
constexpr int slow_boundaries = 3;  // after this many boundaries in a match, they are shown faster
constexpr double hint_delay = 1;    // seconds until the hint appears; after a miss, an earlier tap may be a late swipe
constexpr double shot_touch_time = 0.25;  // seconds in which a touch still belongs to the shot
bool& has_skipped_before = initially(false);
}  // namespace

void MatchPace::enabled() {
  InningsGameState::enabled();
  auto& match = the_match();
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &MatchPace::on_ball_start});
  for (EventID arrival : {EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME,
                          EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME})
    match.while_enabled(arrival, {this, &MatchPace::on_ball_arrival});
  on_background_tap().while_enabled({this, &MatchPace::skip});
  // An absence may end the match during a ball.
  MatchEvents::match_finished.while_enabled({this, &MatchPace::reset_pace});
  reset_pace();
}

void MatchPace::reset_pace() {
  is_hit_ = is_decided_ = is_finishing_ = is_skipping_ = false;
  finish->activate(false);
  hide_hint();
}
void MatchPace::hide_hint() {
  kill_tweens(can_skip);
  can_skip->alpha = 0;
}
void MatchPace::OnInningsStart() {
  reset_pace();
  if (the_match().innings() == 0) boundaries_ = 0;
}

static bool may_change_pace() {  // the instance may be null: this display outlives the match scene
  return DevarurAduStarter::instance && !the_match().opponent_is_person() && !the_match().practice();
}

void MatchPace::on_ball_start() {
  const auto& match = the_match();
  is_hit_ = is_skipping_ = false;
  hide_hint();
  is_decided_ =
      may_change_pace() && match.innings() == 1 && records::is_chase_lost(match.runs_required(), match.balls_left());
  finish->activate(is_decided_ && !is_finishing_);
  if (finish->active()) punch_scale(finish, {0.1f, 0.1f, 0}, 0.5, 3, 0.6f);  // draws the eye away from the ball
}

void MatchPace::on_ball_arrival() {
  if (std::exchange(is_hit_, true)) return;
  finish->activate(false);  // until the next ball, because the batter's face is there now
  arrived_at_ = now().game;
  const int result = the_match().result_to_show();
  const bool is_boundary = result >= 4 && result != wicket;
  boundaries_ += is_boundary;
  result_speed_ = is_boundary ? (boundaries_ > slow_boundaries ? frequent_speed : boundary_speed)
                  : result != wicket && the_match().shot().connects ? fielded_speed
                                                                    : 1;
  const bool has_seen_ball = the_match().innings() || the_match().balls_of_innings() > 1;  // includes the current ball
  if (may_change_pace() && has_seen_ball && !has_skipped_before && !is_finishing_)
    fade_to(can_skip, 1, 0.3).delay(hint_delay);
}

void MatchPace::skip() {
  if (!is_hit_ || !may_change_pace()) return;
  if (now().game < arrived_at_ + (the_match().shot().connects ? shot_touch_time : hint_delay)) return;
  is_skipping_ = has_skipped_before = true;
  hide_hint();
}

void MatchPace::OnUpdatingScores() {
  result_speed_ = 1;  // only flight and run are shown faster, not the wait for the next ball
  using Score = GameLogicCricket;
  if (Score::pHasInningsEnded()) return reset_pace();
  // After an over or a wicket, the player has to read or choose something.
  if (!Score::pHasOverEnded() && the_match().result_to_show() != wicket) return;
  is_hit_ = is_skipping_ = false;
  hide_hint();
}

void MatchPace::play_the_rest() {
  is_finishing_ = is_decided_;
  finish->activate(false);
}

void MatchPace::update() {
  game_speed(target_speed());
  if (!is_finishing_ || !may_change_pace() || !the_match().player_bowls()) return;
  const auto& target = *BowlersTarget::instance;  // the team bowls where the pitch glows
  if (const Vector2 swipe = target.direction_to_glow(); swipe.y > 0) target.input->bowl(swipe);
}

static double introduction_speed(InningsStart_C::Step step) {
  switch (step) {
    case InningsStart_C::Step::shadow:
      return 6;
    case InningsStart_C::Step::introduction:
      return 3;
    case InningsStart_C::Step::toss:
      return 2;  // slow enough to see who has won it
    default:
      return 1;
  }
}
double MatchPace::target_speed() const {
  if (const auto& opening = InningsStart_C::instance; opening && opening->step() > InningsStart_C::Step::search)
    return the_match().opponent_is_bot() ? introduction_speed(opening->step()) : 1;
  if (LobbyPopup::instance && LobbyPopup::instance->is_waiting())
    return chosen_match().with_friend ? 1 : search_speed;  // an invited friend gets the full time
  if (!may_change_pace()) return 1;
  if (is_finishing_) return finish_speed;
  if (is_skipping_) return skip_speed;
  if (is_hit_ && is_decided_) return decided_speed;
  if (is_hit_ && now().game > arrived_at_ + stroke_time) return result_speed_;
  return 1;
}

}  // namespace game
