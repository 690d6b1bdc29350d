#include "game/pitch/batting/better_swipe.hpp"

#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/batting_swipe_input_handler.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/present_delivery.hpp"

namespace game {

std::string better_swipe() {
  constexpr const char *too_soon = "Too soon! Let it leave his hand first.",
                       *too_late = "Sooner! Swipe when it leaves his hand.";
  const auto& batting = *Batting_M::instance;
  if (batting.isDefaultShotSent) {
    if (batting.isShotSelected) return too_late;
    const auto& input = BattingSwipeInputHandler::instance;  // gone if he has left the match
    return input && input->swiped_too_soon() ? too_soon : "Swipe when it leaves his hand!";
  }
  if (!CharactersBattingLogic3::hasPlayedCorrectShot) {
    if (batting.defaultPositionIndex) return "";  // from where he has stepped to the ring says nothing
    const std::string ball = AllDeliveries2::GetDeliveryKey(),
                      nearly = BpLengthIndicator::nearly_right(ball, CharactersBattingLogic3::selectedSector);
    return nearly.empty() ? BpLengthIndicator::where_to_swipe(ball) : nearly;
  }
  constexpr int early = 0, ok = 3;  // of a shot's timings
  const int window = batting.selectedShotTimingWindowOnBattingClient;
  return window == early ? too_soon : window >= ok ? too_late : "";
}

}  // namespace game
