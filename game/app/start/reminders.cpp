#include "game/app/start/reminders.hpp"

#include "engine/platform/tray.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/core/game_constants.hpp"
#include "game/menu/pop_ups/settings_holder_c.hpp"

namespace game {

Ref<PalvenorNotificationManager>& PalvenorNotificationManager::instance = initially();

SCENE_FIELDS(PalvenorNotificationManager)

void PalvenorNotificationManager::created() {
  if (instance) return node().destroy_now();
  instance = this;
  const Json settings = Json::read(read_whole_file(installed_path("data/settings/reminders.json")).value());
  from_json(settings, notificationRuleData);
  notificationBases = notification_rules(settings);
  on_scene_loaded() += {this, &PalvenorNotificationManager::HandleSceneLoaded};
  node().keep_across_scenes();
}

bool PalvenorNotificationManager::IsRecoveryChannelOn() { return SettingsHolder_C::has_recovery_reminders(); }
bool PalvenorNotificationManager::IsRewardChannelOn() { return SettingsHolder_C::has_reward_reminders(); }
bool PalvenorNotificationManager::IsOnMaintenance() {
  const auto& state = MaintainenceHandler::maintienceStatusServerInfo;
  // Lessons don't need a server.
  if (state.isMaintainenceOn.empty()) return PlayerDataInfo::ShouldGoTotutorialFromInit();
  return state.isMaintainenceOn != "1";
}

// ---- leaving and returning

void PalvenorNotificationManager::app_focused(bool focus) {
  if (focus) CloseAllNotifications();
  else HandleApplicationFocusStart(false);
}
void PalvenorNotificationManager::HandleApplicationFocusStart(bool focus) {
  if (!focus && IsOnMaintenance()) SendAllNotifications();
}
void PalvenorNotificationManager::SendAllNotifications() {
  StartAtMinimazed();
  const auto& active_case = notificationRuleData.GetActiveCase();
  for (auto& rule : notificationBases) rule->InitNotifications(active_case);
}
void PalvenorNotificationManager::StartAtMinimazed() {
  std::vector<tray::Channel> channels{
      {id_of(ChannelName::ReminderChannel), "Reminder Game Channel", "Reminder notifications"}};
  if (IsRecoveryChannelOn())
    channels.push_back({id_of(ChannelName::RecoveryChannel), "Recovery Char Channel", "Reminder notifications"});
  if (IsRewardChannelOn())
    channels.push_back({id_of(ChannelName::RewardChannel), "Reward Game Channel", "Reward notifications"});
  tray::open_channels(std::move(channels));
}
void PalvenorNotificationManager::CloseAllNotifications() { tray::cancel_scheduled(); }

// ---- the reminder that opened the game

void PalvenorNotificationManager::HandleSceneLoaded(const std::string& scene) {
  if (scene == "InitScene") return;
  on_scene_loaded() -= {this, &PalvenorNotificationManager::HandleSceneLoaded};
  HandleAnalyticsInitialized();
}
void PalvenorNotificationManager::HandleAnalyticsInitialized() {
  if (const auto notification_id = tray::take_opened_note(); notification_id && *notification_id > 0)
    AllAnalyticsManager::RecordNotification(std::to_string(*notification_id));
}

}  // namespace game
