// Both players agree on another match over the same link.
#pragma once
#include "engine/engine.hpp"

class RematchManager_M : public Component {
 public:
  static inline Ref<RematchManager_M>& instance = initially();  // none: nobody is asked
  static inline bool& IsRematchActive = initially(false);       // the present match is a rematch
  static inline int& RematchCounter = initially(0);             // asked for or accepted by this player
  bool rematchDisabled = false;                                 // he has left the result screen

  void StartRematch() {}
  void ReceivedMsgFromServerForRematch() {}
  void ReadyToConnectBothClientForRematch() {}
  void AcknowledgeRejectMsgWhenPlayerLeft() {}
  void RequestRejected() {}
  void StartWaiting(float /*seconds*/, bool /*stop*/) {}
};
