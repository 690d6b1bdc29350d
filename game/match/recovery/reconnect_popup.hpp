// The two pop-ups over a match that waits: one for this player, one for his opponent. Each says whose link is gone and
// counts down what is left of his time to come back. When it is over, the match is decided, or the server is asked
// first. They count in real time: the match behind them stands still.
#pragma once
#include <array>
#include <stop_token>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/match/recovery/re_connect_manager.hpp"

namespace game {

enum class ReconnectPopupMode { DEFAULT, USER, OPPONENT };

class ReconnectPopUpObject : public Component {
 public:
  Ref<Label> headerMessage, reconnectMessage, reconnectTimerText, atTheEnd;
  Ref<Node> retryButton;
  bool IsEnable = false;
  float timeRemaining = 45;
  ReconnectEnum why = WATING_FOR_OPPONET;

  std::stop_token Activate();  // until it closes, or is opened anew
  void Deactivate();
  SCENE_CLASS(ReconnectPopUpObject)

 private:
  std::stop_source tokenSource;
};

class ReconnectPopup : public Component {
 public:
  static Ref<ReconnectPopup>& Instance;  // none outside the match scene
  Ref<ReconnectPopUpObject> reconnectPopUser, reconnectPopOpponent;
  bool isReconnectTimeoutOver = false;  // a countdown has reached 0: no pop-up opens until one was closed from outside

  using Texts2 = ReConnectManager::Texts2;
  void EnableReconnectPopupUser(const Texts2& header_and_message, ReconnectEnum why);
  void EnableReconnectPopupOpponent(const Texts2& header_and_message, ReconnectEnum why);
  void DisableReconnectPopupPublic(ReconnectPopupMode whose, bool unused);
  void ResetPopup();
  void HandletimerEnableOnMaximize(float unused);  // his time has changed while he was away

  bool IsReconnectEnableUser() const { return reconnectPopUser->IsEnable; }
  bool IsReconnectEnableOpponent() const { return reconnectPopOpponent->IsEnable; }
  bool IsReconnectPopUserEnable() const { return IsReconnectEnableUser(); }
  bool IsReconnectPopOpponent() const { return IsReconnectEnableOpponent(); }

  void OnClickRetry();
  void created() override;
  SCENE_CLASS(ReconnectPopup)

 private:
  void open(ReconnectPopUpObject& popup, std::int64_t seconds, const Texts2& texts, ReconnectEnum why);
  Task<> count_down(Ref<ReconnectPopUpObject> popup, std::stop_token closed);
  void ProcessWaitTimeOver(bool opponents, ReconnectEnum why);
  static Task<> WaitForResult(bool isPlayerWon);
};

}  // namespace game
