// Both players agree on another match over the same link: one asks, the other has ten seconds to answer. Only the
// handshake is here; the match bridge starts the match once the server has connected both.
#pragma once
#include "engine/engine.hpp"

namespace game {

class RematchManager_M : public Component {
 public:
  static Ref<RematchManager_M>& instance;      // none outside the match scene
  static bool& IsRematchActive;                // the present match is a rematch
  static int& RematchCounter;                  // asked for or accepted by this player
  static constexpr float time_to_answer = 10;  // seconds
  bool rematchDisabled = false;                // he has left the result screen
  bool acknowledgeClickedRemacth = false;      // the opponent has asked
  bool playerLeftAcknowledge = false;          // a refusal was sent, or has come
  bool isReceiver = false;                     // this player has asked, and gets the answer
  bool withdrawn = false;                      // his panel has closed: he can't be made to play

  void StartRematch();
  void AcceptedRequest();
  void DenyRematchSendToServer();
  void RequestRejected();
  void StartWaiting(float seconds, bool stop);  // for the other side; then the request lapses
  void say_again();                             // what he still waits for: his link was down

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
  Routine bot_refuses();
  Routine wait(float length);
  static void record(const std::string& event);
  Ref<Running> waiting_;
  bool accepted_ = false;
};

}  // namespace game
