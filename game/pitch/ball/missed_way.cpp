/*
 * Records the ball's position each frame it is active, cuts the record at its lowest point after a
 * miss, and moves the trailing node along the rest. The release and the next delivery both clear
 * it.
 */
#include "game/pitch/ball/missed_way.hpp"

#include <algorithm>

#include "game/core/graphics.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(MissedWay, ball, line)

void MissedWay::enabled() {
  hide();
  const auto& match = the_match();
  if (match.tutorial) return;
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &MissedWay::hide});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &MissedWay::hide});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &MissedWay::on_ball_missed}, -1);
}

void MissedWay::hide() {
  cancel_calls(this);
  path_.clear();
  drawing_start_ = 0;
  line->activate(false);
}

void MissedWay::on_ball_missed() {
  const Shot shot = the_match().shot();
  if (shot.connects || shot.forced_out || DeliveryResult::pIsPlayerBowled() || !has_visual_effects()) return;
  // The lowest recorded point is taken as the bounce. It stays as the first point; an empty path
  // is left unchanged.
  const auto bounce = std::ranges::min_element(path_, {}, &Vector3::y);
  path_.erase(path_.begin(), bounce);
  constexpr double gloves_visible_delay = 0.3;
  after(gloves_visible_delay, {this, &MissedWay::start_drawing});
}

void MissedWay::late_update() {
  if (ball->active()) path_.push_back(ball->position());
  if (!drawing_start_ || path_.empty()) return;
  constexpr double drawing_seconds = 0.35;
  // With 21 points, 0.175 seconds gives index 10. Beyond 0.35 seconds the index is held at the
  // last point.
  const double index = (now().game - drawing_start_) / drawing_seconds * double(path_.size() - 1);
  line->position(path_[std::min(std::size_t(index), path_.size() - 1)]);
  line->activate(true);
}

}  // namespace game
