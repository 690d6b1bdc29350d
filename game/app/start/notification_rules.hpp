// When the player is reminded of what, while he is away. The sentences and hours are data/settings/reminders.json.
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
  int minutesTillDelivery = 0;  // where no hours are given
  ChannelName channelName = ChannelName::ReminderChannel;
  std::vector<int> ruleIndex;  // which hours of the present case
  JSON_FIELDS(id, title, description, iconSmall, iconLarge, minutesTillDelivery, channelName, ruleIndex)
};
struct NotificationData : StoredNotification {
  std::int64_t exceptionDeliveryTimeEpoch = 0;  // at least 1: at this moment of the device's clock, and no other
  std::vector<std::int64_t> sceduledTimeMinutes;
};

struct NotificationBase {
  std::vector<NotificationData> notifications;
  NotificationCase currentCase;

  virtual ~NotificationBase() = default;
  virtual const char* name() const = 0;
  virtual bool CanScheduleNotification() { return true; }
  void InitNotifications(const NotificationCase& present);  // plans them, if they can be

  void SetScedule(NotificationData& entry) const;
  std::int64_t GetSceduledTime(int index) const;  // minutes from now
  static void SendSimpleNotification(const NotificationData& entry, int position);
};

struct NotificationRuleData {
  int timeSlot1 = 10, timeSlot2 = 21, minTimeHours = 2;  // hours between which the first case holds
  NotificationCase case1, case2;
  JSON_FIELDS(timeSlot1, timeSlot2, minTimeHours, case1, case2)
  const NotificationCase& GetActiveCase() const;
};
std::vector<std::unique_ptr<NotificationBase>> notification_rules(const rt::Json& settings);  // in their order

}  // namespace game
