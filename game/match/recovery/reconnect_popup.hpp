// The two pop-ups over a paused match, one for each player. They count down the time left to return, in real time. At 0
// the server is asked who has won.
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
  ReconnectEnum reason = WATING_FOR_OPPONET;

  std::stop_token Activate();  // the token stops when the pop-up closes or opens again
  void Deactivate();
  SCENE_CLASS(ReconnectPopUpObject)

 private:
  std::stop_source tokenSource;
};

class ReconnectPopup : public Component {
 public:
  static Ref<ReconnectPopup>& Instance;  // null outside the match scene
  Ref<ReconnectPopUpObject> reconnectPopUser, reconnectPopOpponent;
  bool isReconnectTimeoutOver = false;  // a countdown reached 0; no pop-up opens until another class closes one

  using PopupTexts = ReConnectManager::PopupTexts;
  void EnableReconnectPopupUser(const PopupTexts& header_and_message, ReconnectEnum reason);
  void EnableReconnectPopupOpponent(const PopupTexts& header_and_message, ReconnectEnum reason);
  void DisableReconnectPopupPublic(ReconnectPopupMode mode, bool unused);
  void ResetPopup();
  void HandletimerEnableOnMaximize(float unused);  // takes over the time that changed during an absence

  bool IsReconnectEnableUser() const { return reconnectPopUser->IsEnable; }
  bool IsReconnectEnableOpponent() const { return reconnectPopOpponent->IsEnable; }
  bool IsReconnectPopUserEnable() const { return IsReconnectEnableUser(); }
  bool IsReconnectPopOpponent() const { return IsReconnectEnableOpponent(); }

  void OnClickRetry();
  void created() override;
  SCENE_CLASS(ReconnectPopup)

 private:
  void open(ReconnectPopUpObject& popup, std::int64_t seconds, const PopupTexts& texts, ReconnectEnum reason);
  Task<> count_down(Ref<ReconnectPopUpObject> popup, std::stop_token stopped);
  static Task<> WaitForResult(ReconnectEnum reason);
};

}  // namespace game
