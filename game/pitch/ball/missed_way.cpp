#include "game/pitch/ball/missed_way.hpp"

#include <algorithm>

#include "game/core/graphics.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(MissedWay, ball, line)

void MissedWay::enabled() {
  end();
  const auto& match = the_match();
  if (match.tutorial) return;
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &MissedWay::end});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &MissedWay::end});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &MissedWay::ball_is_missed}, -1);
}

void MissedWay::end() {
  cancel_calls(this);
  way_.clear();
  drawn_since_ = 0;
  line->activate(false);
}

void MissedWay::ball_is_missed() {
  const Shot shot = the_match().shot();
  if (shot.connects || shot.forced_out || DeliveryResult::pIsPlayerBowled() || !visual_effects()) return;
  const auto bounce = std::ranges::min_element(way_, {}, &Vector3::y);
  way_.erase(way_.begin(), bounce);
  constexpr double gloves_are_seen = 0.3;
  after(gloves_are_seen, {this, &MissedWay::draw});
}

void MissedWay::late_update() {
  if (ball->active()) way_.push_back(ball->position());
  if (!drawn_since_ || way_.empty()) return;
  constexpr double takes = 0.35;
  const double at = (now().game - drawn_since_) / takes * double(way_.size() - 1);
  line->position(way_[std::min(std::size_t(at), way_.size() - 1)]);
  line->activate(true);
}

}  // namespace game
