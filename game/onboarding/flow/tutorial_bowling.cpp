#include "game/onboarding/flow/tutorial_bowling.hpp"

#include "game/match/flow/cricketing_events.hpp"
#include "game/match/rules/match_context.hpp"
#include "game/onboarding/flow/swipe_tutorial_c.hpp"
#include "records/match/messages.hpp"

SCENE_FIELDS(TutorialBowling)

void TutorialBowling::enabled() {
  the_match().while_enabled(EVENT_RECEIVED_SHOT_SELECTED, {this, &TutorialBowling::shot_known});
  CricketingEvents::receivedSpeedFactorSelected.while_enabled({this, &TutorialBowling::speed_known});
}

// Three balls in a row are the same: what he has just learnt works again. Later overs repeat the second.
std::string TutorialBowling::delivery(int over, int ball) {
  static constexpr const char* balls[2][2] = {{"0_1_1419", "0_1_0705"}, {"0_1_1312", "0_1_0829"}};
  return balls[over > 0][ball > 2];
}

void TutorialBowling::shot_known() {
  if (SwipeTutorial_C::instance) SwipeTutorial_C::instance->CloseTutorial();
}

void TutorialBowling::speed_known(const Texts& speed) {
  deliverySpeedWindow = records::Speed::trusted(speed).factor;
  if (deliverySpeedWindow != 1 && deliverySpeedWindow != 2) ++lateBowlingInputCount;
}
