// The bridge between the link to the other side and the match: hands over what the player chose and what a bot chooses,
// and ends each ball once, whoever finishes it first. One lives for the whole run.
#pragma once
#include "engine/engine.hpp"
#include "game/core/palv_event_handler.hpp"
#include "game/net/backend/match_making_server_request_handler.hpp"

namespace records {
struct ResponseConnectMatchMakingServer;
}

class CricketingEvents : public Component {
 public:
  static inline Ref<CricketingEvents>& instance = initially();
  static inline bool& CAN_AUTO_START = initially(true);
  static inline Event<const Texts&>& receivedSpeedFactorSelected = initially();  // speed factor, delivery key

  bool haveTriggeredReset = false;  // the present ball has been ended
  bool isDeliveryRecieved = false;  // the opponent's delivery was taken in this cycle
  bool hasRecievedMatchConformation = false;
  bool ShouldDeductMoney = false;

  void OnBowlingInputDeliverySelected(const std::string& deliveryKey, int superBall);
  void Reset();  // the first call of a ball ends it

  // What happens on the field, raised under the ids of the running scene.
  static void OnBowlerAnimationAtReleaseFrame();
  static void BatsmanInputReceivedFromSwipe(float sector, float swipeTime, float swipeDistance);
  static void OnBall2AtContactFrame();
  static void OnBall2AtStumpsFrame();
  static void OnBall3AtEndFrame();

  // to the other side
  static void SendBatsmanPositionIndex(const std::string& text);
  void HandleOffLineEvent(int event, const std::string& data);  // to the local virtual server
  void SendBotMessageDeliverySelected();                        // (re)starts the bot's time to think
  void ResetExpectedMessage();
  std::string GetOpponentRid() const;

  static void CheckCoroutine();  // a soft restart

  // an opponent is looked for
  MatchMakingServerRequestHandler matchMakingServerRequestHandler;
  bool HasRecievedMatchConformation() const { return hasRecievedMatchConformation; }
  void SetHasReceivedMatchMakingInformation(bool received) { hasRecievedMatchConformation = received; }
  void OpponentNotFound();
  void OnMatchMakingConfomationDoneDone(const records::ResponseConnectMatchMakingServer& match);

  // a match begins
  void CheckAndSendFreshGameRequest();
  void JoinZoneServer();
  void OnBothReadyGame();

  SCENE_CLASS(CricketingEvents)

 protected:
  void created() override;

 private:
  Routine bot_thinks();
  Ref<Running> thinking_;
};
