// The two pop-ups over a match that waits: one for this player, one for his opponent, each with a countdown.
#pragma once
#include "engine/engine.hpp"

enum class ReconnectPopupMode { DEFAULT, USER, OPPONENT };

class ReconnectPopup : public Component {
 public:
  static inline Ref<ReconnectPopup>& Instance = initially();  // none outside the match scene

  void DisableReconnectPopupPublic(ReconnectPopupMode /*whose*/, bool /*unused*/) {}
  void ResetPopup() {}
};
