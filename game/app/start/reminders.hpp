// PalvenorNotificationManager: reminds the player of what waits for him, while he is away: planned whenever he leaves,
// forgotten when he is back.
#pragma once
#include <memory>
#include <vector>

#include "engine/engine.hpp"
#include "game/app/start/notification_rules.hpp"

namespace game {

class PalvenorNotificationManager : public Component {
 public:
  static Ref<PalvenorNotificationManager>& instance;
  NotificationRuleData notificationRuleData;
  std::vector<std::unique_ptr<NotificationBase>> notificationBases;

  static bool IsRecoveryChannelOn();
  static bool IsRewardChannelOn();
  static bool IsOnMaintenance();  // true: it is known that there is none
  void SendAllNotifications();
  static void StartAtMinimazed();
  static void CloseAllNotifications();
  void HandleApplicationFocusStart(bool focus);
  void HandleSceneLoaded(const std::string& scene);
  static void HandleAnalyticsInitialized();  // a reminder that has brought him here is told of
  static void HandleAnalyticsInitializedOnAppPause() { HandleAnalyticsInitialized(); }

  SCENE_CLASS(PalvenorNotificationManager)

 protected:
  void created() override;
  void app_focused(bool focus) override;
};

}  // namespace game
