// PalvenorNotificationManager: schedules reminders whenever the player leaves the game, and cancels them on return.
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
  static bool IsOnMaintenance();  // despite its name, true means: certainly no maintenance
  void SendAllNotifications();
  static void StartAtMinimazed();
  static void CloseAllNotifications();
  void HandleApplicationFocusStart(bool focus);
  void HandleSceneLoaded(const std::string& scene);
  static void HandleAnalyticsInitialized();  // reports the reminder that opened the game, if any
  static void HandleAnalyticsInitializedOnAppPause() { HandleAnalyticsInitialized(); }

  SCENE_CLASS(PalvenorNotificationManager)

 protected:
  void created() override;
  void app_focused(bool focus) override;
};

}  // namespace game
