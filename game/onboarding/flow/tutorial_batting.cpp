#include "game/onboarding/flow/tutorial_batting.hpp"

#include "engine/script/calls.hpp"
#include "game/batting/batting_m.hpp"
#include "game/match/rules/delivery_result.hpp"
#include "game/match/rules/match_context.hpp"
#include "game/onboarding/flow/swipe_tutorial_c.hpp"
#include "game/onboarding/flow/tutorial_manager.hpp"

SCENE_FIELDS(TutorialBatting)
SCRIPT_CALLS(TutorialBatting, &TutorialBatting::tutorialSixesCount, &TutorialBatting::lateBatsmanInputCount)

static bool shot_is_chosen() { return Batting_M::instance->isShotSelected; }

void TutorialBatting::enabled() {
  the_match().while_enabled(EVENT_RECEIVED_DELIVERY_OUTCOME, {this, &TutorialBatting::outcome_known});
}

void TutorialBatting::ShowBattingTutorial() {
  if (shot_is_chosen()) return;
  if (tutorialSixesCount < allowedSixesInTutorial) hold_ball();
  else after(random_float(0.3f, 0.8f), {this, &TutorialBatting::hold_ball}, replace);
}

void TutorialBatting::hold_ball() {
  if (shot_is_chosen() || !TutorialManager::shows_swipes()) return;
  holds_ = true;
  time_scale(0);
  SwipeTutorial_C::instance->PlayBattingSwipeTutorialAnimation();
}

void TutorialBatting::update() {
  if (holds_ && shot_is_chosen()) let_go();
}
void TutorialBatting::let_go() {
  if (!std::exchange(holds_, false)) return;
  time_scale(1);
  if (SwipeTutorial_C::instance) SwipeTutorial_C::instance->CloseTutorial();
}

void TutorialBatting::outcome_known(const Texts& outcome) {
  deliveryResult = records::Outcome::trusted(outcome).result;
  if (deliveryResult == 0 || deliveryResult == wicket) ++lateBatsmanInputCount;
  if (deliveryResult == 6) ++tutorialSixesCount;
}
