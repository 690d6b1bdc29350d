#include "game/pitch/batting/better_swipe.hpp"

#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/batting_swipe_input_handler.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/present_delivery.hpp"

namespace game {

static bool swiped_too_soon() {
  const auto& input = BattingSwipeInputHandler::instance;  // gone if he has left the match
  return input && input->swiped_too_soon();
}

Flaw flaw_of_swipe() {
  constexpr int early = 0, ok = 3;  // of a shot's timings
  const auto& batting = *Batting_M::instance;
  if (batting.isDefaultShotSent) return !batting.isShotSelected && swiped_too_soon() ? Flaw::too_soon : Flaw::too_late;
  if (!CharactersBattingLogic3::hasPlayedCorrectShot) return Flaw::wrong_way;
  const int window = batting.selectedShotTimingWindowOnBattingClient;
  return window == early ? Flaw::too_soon : window >= ok ? Flaw::too_late : Flaw::none;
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
  if (batting.defaultPositionIndex) return "";  // from where he has stepped to the ring says nothing
  const std::string ball = AllDeliveries2::GetDeliveryKey(),
                    nearly = BpLengthIndicator::nearly_right(ball, CharactersBattingLogic3::selectedSector);
  return nearly.empty() ? BpLengthIndicator::where_to_swipe(ball) : nearly;
}

}  // namespace game
