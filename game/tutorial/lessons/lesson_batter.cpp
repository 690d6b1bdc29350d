#include "game/tutorial/lessons/lesson_batter.hpp"

#include "game/pitch/batting/striker.hpp"
#include "game/pitch/board/score_outcome_c.hpp"
#include "game/pitch/bowling/bowling_swipe_input_handler.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "game/tutorial/lessons/lesson.hpp"
#include "game/tutorial/lessons/onboarding_game_logic.hpp"
#include "game/tutorial/onboarding_bowling_intro_controller_c.hpp"
#include "game/tutorial/onboarding_narration_controller.hpp"

namespace game {

Ref<LessonBatter>& LessonBatter::instance = initially();

SCENE_FIELDS(LessonBatter)

using Score = OnboardingGameLogic;

void LessonBatter::enabled() {
  const auto& match = the_match();
  constexpr int first = -1;  // whoever hears of the ball asks for the striker, and its end waits for the coach
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &LessonBatter::ball_begins}, first);
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, {this, &LessonBatter::stumps_are_hit});
  match.while_enabled(EVENT_BALL3_ANIMATION_AT_END_FRAME, {this, &LessonBatter::ball_is_played}, first);
}

bool LessonBatter::another_comes(int stumps_hit) const {
  const auto& level = Score::GetBowlingLevelSO();
  return lesson_mode() == LessonMode::bowling && !stands_ && stumps_hit > came_ && came_ < int(level.Batters.size()) &&
         Score::pCurrentTeamBallsFaced() < level.ballsLimit;
}

void LessonBatter::ball_begins() {  // with the cut to it
  if (lesson_mode() != LessonMode::bowling) return;
  if (stands_ && DeliveryResult::pDeliveryResult() == wicket) {
    stands_ = false;
    OnboardingBowlingIntroController_C::instance->ask_first("");
    BatsmanController2::instance->TurnOFFBatsman();
    NonStrikerController::instance->TurnOFFNonStricker();
  } else if (another_comes(Score::stumps_hit())) {
    stands_ = true;
    OnboardingBowlingIntroController_C::instance->ask_first("Put the ring on the gold to take a wicket!");
    the_match().send_in(Score::GetBowlingLevelSO().Batters[std::size_t(came_)]);
    BatsmanController2::instance->TurnONBatsman();
    NonStrikerController::instance->TurnONNonStricker();
    ++came_;
    find_any<BowlingSwipeInputHandler>()->hasUserGivenInputOnce = false;  // he is shown the way, and the ball waits
  }
}

void LessonBatter::stumps_are_hit() {
  if (another_comes(Score::stumps_hit() + 1))
    OnboardingNarrationController::instance->speak_of_batter(&CoachDialogues::perfectExecution);
}

void LessonBatter::ball_is_played() {
  if (!stands_) return;
  ScoreOutcome_C::instance->ShowScoreOutcome();
  const bool caught = DeliveryResult::pDeliveryResult() == wicket;
  OnboardingNarrationController::instance->speak_of_batter(caught ? &CoachDialogues::okExecution
                                                                  : &CoachDialogues::lateMiss);
}

}  // namespace game
