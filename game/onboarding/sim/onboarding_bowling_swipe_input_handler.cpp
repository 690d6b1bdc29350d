#include "game/onboarding/sim/onboarding_bowling_swipe_input_handler.hpp"

#include "game/ball/ball2_controller2_c.hpp"
#include "game/bowling/bowling_swipe_input_handler.hpp"
#include "game/core/palv_event_handler.hpp"
#include "game/match/rules/delivery_result.hpp"
#include "game/onboarding/sim/lesson.hpp"
#include "game/onboarding/sim/onboarding_game_logic.hpp"

SCENE_FIELDS(OnboardingBowlingSwipeInputHandler, input)

using Score = OnboardingGameLogic;

void OnboardingBowlingSwipeInputHandler::created() { instance = this; }
void OnboardingBowlingSwipeInputHandler::enabled() {
  using Self = OnboardingBowlingSwipeInputHandler;
  PalvEventHandler::while_enabled(ONBOARDING_EVENT_ON_INNINGS_START, {this, &Self::EventOnInningsStart});
  input->swiped.while_enabled({this, &Self::swiped});
  Ball2Controller2_C::instance->at_stumps.while_enabled({this, &Self::ball_at_stumps});
}

void OnboardingBowlingSwipeInputHandler::TurnOFFPlayerInput() { input->locked = true; }
void OnboardingBowlingSwipeInputHandler::TurnOnPlayerInput() { input->locked = false; }

void OnboardingBowlingSwipeInputHandler::EventOnInningsStart() {
  if (lesson_mode() != LessonMode::bowling) return;
  input->deliveries = Score::GetDeliveries();
  input->counts_balls = true;
}

void OnboardingBowlingSwipeInputHandler::swiped(int distance, SwipeType side, const std::string&) {
  side == SwipeType::RightSide ? Score::IsLegSideBall(true) : Score::IsOffSideBall(true);
  if (distance > 0) {
    const int percent = distance * 100 / std::max(1, input->totalSwipeLength);
    if (percent >= 45) Score::IsFullLengthBall(true);
    if (percent <= 30) Score::IsShortLengthBall(true);
  }
  if (lesson_mode() == LessonMode::bowlingIntro) ++swipeCount;
}

void OnboardingBowlingSwipeInputHandler::ball_at_stumps() {
  Score::HasBolwed(DeliveryResult::pIsPlayerBowled());
  if (lesson_mode() == LessonMode::bowlingIntro) CalculateSuccessForBowlingIntro();
}

void OnboardingBowlingSwipeInputHandler::CalculateSuccessForBowlingIntro() {}
