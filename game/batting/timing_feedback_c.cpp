#include "game/batting/timing_feedback_c.hpp"

#include "game/batting/characters_batting_logic3.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/rules/match_context.hpp"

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
  int window = 0, connects = 0, default_shot = 0;
  const bool readable = fields.size() > 4 && read_value(fields[2], window) && read_value(fields[3], connects) &&
                        read_value(fields[4], default_shot);
  if (!the_match().player_bats() || !readable) return;
  if (!connects) ShowFeedback("MISS");
  else if (default_shot == 1) ShowFeedback("TOO LATE");
  else if (!CharactersBattingLogic3::hasPlayedCorrectShot) ShowFeedback("WRONG SHOT !");
  else ShowFeedback(window <= 1 ? "PERFECT !" : window <= 4 ? "GOOD" : "LATE");
}

void TimingFeedback_C::ReceivedSpeedFactorSelected(const Texts& fields) {
  int factor = 0;
  if (the_match().player_bats() || fields.empty() || !read_value(fields[0], factor)) return;
  ShowFeedback(factor == 0 ? "TOO EARLY" : factor == 1 ? "GOOD" : factor == 2 ? "PERFECT !" : "TOO LATE");
}
