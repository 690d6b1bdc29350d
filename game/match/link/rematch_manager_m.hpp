// Agrees on a rematch over the same link: one player asks, and the other has ten seconds to answer. CricketingEvents
// starts the match once the server has connected both.
#pragma once
#include "engine/engine.hpp"

namespace game {

class RematchManager_M : public Component {
 public:
  static Ref<RematchManager_M>& instance;  // null outside the match scene
  static bool& IsRematchActive;            // the current match is a rematch
  static int& RematchCounter;              // rematches that this player requested or accepted
  static constexpr float answer_seconds = 10;
  bool rematchDisabled = false;            // the player has left the result screen
  bool acknowledgeClickedRemacth = false;  // the opponent has asked
  bool playerLeftAcknowledge = false;      // a refusal was sent or received
  bool isReceiver = false;                 // this player has asked and gets the answer
  bool withdrawn = false;                  // the panel has closed, so a late answer can't start a match

  void StartRematch();
  void AcceptedRequest();
  void DenyRematchSendToServer();
  void RequestRejected();
  void StartWaiting(float wait_seconds, bool stop_only);  // waits for the opponent, then the request expires
  void resend_request();                                  // repeats an open request or answer after a lost link

  // ---- from the server
  void ReceivedMsgFromServerForRematch();
  void ReadyToConnectBothClientForRematch();
  void AcknowledgeRejectMsgWhenPlayerLeft();

  void created() override { instance = this; }
  SCENE_CLASS(RematchManager_M)

 private:
  void OffRematchButton();
  void RejectRematch();
  static Task<> StopgameServer();
  Routine refuse_as_bot();
  Routine expire_after(float wait_seconds);
  static void record(const std::string& event);
  Ref<RunningRoutine> waiting_;
  bool accepted_ = false;
};

}  // namespace game
