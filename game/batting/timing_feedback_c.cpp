#include "game/batting/timing_feedback_c.hpp"

#include "game/batting/characters_batting_logic3.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/rules/match_context.hpp"
#include "records/match/messages.hpp"

SCENE_FIELDS(TimingFeedback_C, msg, cg)

void TimingFeedback_C::enabled() {
  the_match().while_enabled(EVENT_RECEIVED_SHOT_SELECTED, {this, &TimingFeedback_C::EventOnRecievedShotSelected});
  CricketingEvents::receivedSpeedFactorSelected.while_enabled({this, &TimingFeedback_C::ReceivedSpeedFactorSelected});
  cg->alpha = 0;
}

void TimingFeedback_C::ShowFeedback(const std::string& text) {
  msg->text = text;
  notificationSequence.kill();
  cg->alpha = 0;
  notificationSequence = sequence().at(0, fade_to(cg, 1, 0.7)).at(2.7, fade_to(cg, 0, 0.7));
}

void TimingFeedback_C::EventOnRecievedShotSelected(const Texts& fields) {
  if (!the_match().player_bats()) return;
  const auto shot = records::Shot::trusted(fields);
  if (!shot.connects) ShowFeedback("MISS");
  else if (shot.default_shot) ShowFeedback("TOO LATE");
  else if (!CharactersBattingLogic3::hasPlayedCorrectShot) ShowFeedback("WRONG SHOT !");
  else ShowFeedback(shot.window <= 1 ? "PERFECT !" : shot.window <= 4 ? "GOOD" : "LATE");
}

void TimingFeedback_C::ReceivedSpeedFactorSelected(const Texts& fields) {
  if (the_match().player_bats()) return;
  const int factor = records::Speed::trusted(fields).factor;
  ShowFeedback(factor == 0 ? "TOO EARLY" : factor == 1 ? "GOOD" : factor == 2 ? "PERFECT !" : "TOO LATE");
}
