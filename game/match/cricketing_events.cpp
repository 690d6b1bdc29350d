#include "game/match/cricketing_events.hpp"
#include "game/match/innings_manager_m.hpp"

void CricketingEvents::created() {
  if (instance) return node().destroy();
  instance = this;
  node().keep();
}

void CricketingEvents::OnBowlingInputDeliverySelected(const std::string& deliveryKey, int superBall) {
  PalvEventHandler::TriggerEvent(EVENT_SET_DELIVERY_NUMBER_SPEED,
                                 Table{{"DELIVERY_KEY", deliveryKey}, {"SUPER_BALL_SELECTED", superBall}});
}
void CricketingEvents::OnBowlerAnimationAtReleaseFrame() { PalvEventHandler::TriggerEvent(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME); }
void CricketingEvents::BatsmanInputReceivedFromSwipe(float sector, float swipeTime, float swipeDistance) {
  PalvEventHandler::TriggerEvent(EVENT_BATTING_INPUT_AND_DELIVERY_OUTCOME, Table{{"BATTING_INPUT_SECTOR", sector},
                                                                                 {"BATTING_SWIPE_TIME", swipeTime},
                                                                                 {"BATTING_SWIPE_DISTANCE", swipeDistance}});
}
void CricketingEvents::OnBall2AtContactFrame() { PalvEventHandler::TriggerEvent(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME); }
void CricketingEvents::OnBall2AtStumpsFrame() { PalvEventHandler::TriggerEvent(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME); }
void CricketingEvents::OnBall3AtEndFrame() { PalvEventHandler::TriggerEvent(EVENT_BALL3_ANIMATION_AT_END_FRAME); }

void CricketingEvents::Reset() {
  if (haveTriggeredReset) return;
  haveTriggeredReset = true;
  if (InningsManager_M::instance) InningsManager_M::instance->EndOfDelivery();
}

void CricketingEvents::SendBatsmanPositionIndex(const std::string&) {}
void CricketingEvents::HandleOffLineEvent(int, const std::string&) {}
void CricketingEvents::SendBotMessageDeliverySelected() {}
void CricketingEvents::ResetExpectedMessage() {}
std::string CricketingEvents::GetOpponentRid() const { return "-2"; }
void CricketingEvents::CheckAndSendFreshGameRequest() {}
void CricketingEvents::JoinZoneServer() {}
void CricketingEvents::OnBothReadyGame() {}
Routine CricketingEvents::bot_thinks() { co_return; }
