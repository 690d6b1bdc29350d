// Rules for the reminders that players get while they are away. Their texts and times are in
// data/settings/reminders.json.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

namespace game {

enum class ChannelName { ReminderChannel, RecoveryChannel, RewardChannel };
std::string id_of(ChannelName channel);

struct NotificationTimeSlotData {
  int localTimeHours = 0, timeModifierHours = 0;
  JSON_FIELDS(localTimeHours, timeModifierHours)
};
using NotificationCase = std::vector<NotificationTimeSlotData>;

struct StoredNotification {
  int id = 0;
  std::string title, description, iconSmall, iconLarge;
  int minutesTillDelivery = 0;  // used if there are no hours
  ChannelName channelName = ChannelName::ReminderChannel;
  std::vector<int> ruleIndex;  // indices of its hours in the present case
  JSON_FIELDS(id, title, description, iconSmall, iconLarge, minutesTillDelivery, channelName, ruleIndex)
};
struct NotificationData : StoredNotification {
  std::int64_t exceptionDeliveryTimeEpoch = 0;  // if at least 1: the only time of delivery, by the device's clock
  std::vector<std::int64_t> sceduledTimeMinutes;
};

struct NotificationBase {
  std::vector<NotificationData> notifications;
  NotificationCase currentCase;

  virtual ~NotificationBase() = default;
  virtual const char* name() const = 0;
  virtual bool CanScheduleNotification() { return true; }
  void InitNotifications(const NotificationCase& active_case);  // schedules the reminders, if allowed

  void SetScedule(NotificationData& notification) const;
  std::int64_t GetSceduledTime(int index) const;  // minutes from now
  static void SendSimpleNotification(const NotificationData& notification, int position);
};

struct NotificationRuleData {
  int timeSlot1 = 10, timeSlot2 = 21, minTimeHours = 2;  // the first case applies between these hours
  NotificationCase case1, case2;
  JSON_FIELDS(timeSlot1, timeSlot2, minTimeHours, case1, case2)
  const NotificationCase& GetActiveCase() const;
};
std::vector<std::unique_ptr<NotificationBase>> notification_rules(const rt::Json& settings);  // in a fixed order

}  // namespace game
